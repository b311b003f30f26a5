import type { InjectionKey } from 'vue'

export interface Step {
  readonly title: string
  readonly element: () => HTMLElement | null
}

/** How a step makes itself known to the wizard around it. */
export interface WizardSteps {
  /** adds the step until the function given back is called */
  add(step: Step): () => void
  isCurrent(step: Step): boolean
  readonly forward: boolean
  /** somebody has gone from one step to another: until then none slides in */
  readonly moved: boolean
}
export const wizardKey: InjectionKey<WizardSteps> = Symbol('wizard')

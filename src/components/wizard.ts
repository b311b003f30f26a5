import type { InjectionKey } from 'vue'

export interface Step {
  readonly title: string
  readonly element: () => HTMLElement | null
}

/** What a `Wizard` offers to the steps in it. */
export interface WizardSteps {
  /** adds the step until the function given back is called */
  add(step: Step): () => void
  isCurrent(step: Step): boolean
  readonly forward: boolean
  /** the user has changed the step: before that none slides in */
  readonly moved: boolean
}
export const wizardKey: InjectionKey<WizardSteps> = Symbol('wizard')

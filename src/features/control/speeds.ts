import type { Option } from './editor'

/** How the speed of a fan is drawn: the higher, the fuller its bar; what stands above the seven chooses by itself. */
export const speedLook = (value: string): Pick<Option, 'glyph' | 'step'> =>
  Number(value) < 8 ? { step: true } : { glyph: 'control-fan7SpeedSetting8' }

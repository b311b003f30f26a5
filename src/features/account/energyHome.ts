/** The cloud's codes for the uses of a building that the energy home supports: offices, shops, hospitals, schools … */
const SCENES = [
  'SYBG',
  'YLXT',
  'GDCQ',
  'CFJZ',
  '1010200000',
  '1010400000',
  '1010700000',
  '1010900000',
  '1011000000',
  '1011200000',
]

/**
 * Whether a project can have the energy home: the use of its building must be supported, and a V4 project needs a
 * meter.
 */
export const suitsEnergyHome = (
  scene: string | number = '',
  meter?: { isV4Project: boolean; existAmmeter: boolean },
): boolean => SCENES.includes(String(scene)) && (!meter?.isV4Project || meter.existAmmeter)

/** Offices, shops, hospitals, schools …: the uses of a building that the energy home can judge. */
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

/** Whether a project can have the energy home: its use must be known, and its newer gateways need a meter. */
export const suitsEnergyHome = (
  scene: string | number = '',
  meter?: { isV4Project: boolean; existAmmeter: boolean },
): boolean => SCENES.includes(String(scene)) && (!meter?.isV4Project || meter.existAmmeter)

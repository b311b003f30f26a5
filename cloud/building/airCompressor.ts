/*
 * Describes the air compressors of a building as a family, with their faults, power and models,
 * and leaves it to the install function shared with the chillers to place them. Importing it
 * registers the family.
 */
import { install, type Machine } from './chiller'
import { addFamily, type Family } from '../model/machines'

/** Air compressors are only watched: they take no commands. */
export const airCompressor: Family = {
  id: 'airCompressor',
  abilities: {},
  scenes: [],
  offCode: '6',
  faults: [
    { code: 'K01', level: '1', name: 'Motor overloaded', cn: '主机过载' },
    { code: 'K02', level: '1', name: 'Discharge temperature too high', cn: '排气温度过高' },
    { code: 'K03', level: '2', name: 'Oil separator clogged', cn: '油分压差过大' },
    { code: 'K04', level: '2', name: 'Dryer does not reach its dew point', cn: '干燥机露点过高' },
    { code: 'K05', level: '3', name: 'Air filter due for replacement', cn: '空气滤芯需更换', atRest: true },
  ],
  // Counts 70 % of the nameplate power, so 75 kW gives 52.5; whether the unit runs is not looked
  // at here.
  power: (unit) => (unit as Machine).type.takes * 0.7,
  // Gives a reason whatever the controls are, so no command is let through.
  held: () => ({ because: 'type', words: ['Air compressors take no commands', '空压机不支持远程控制'] }),
  usual: 900,
  aim: () => 20,
  // One machine per system, so model and room change together in a cycle of three: Dock 1 holds
  // only VK-75.
  fill: (building, many) =>
    install(building, many, {
      family: airCompressor,
      models: [
        { plate: 'VK-75', gives: 13.2, takes: 75 },
        { plate: 'VK-110V', gives: 20.5, takes: 110 },
        { plate: 'VK-55', gives: 9.8, takes: 55 },
      ].map((model) => ({
        ...model,
        code: 'airCompressor',
        name: 'Screw compressor',
        cn: '螺杆空压机',
        picture: 'air-compressor',
      })),
      systems: [1],
      name: ['Compressor', '空压机'],
      rooms: [
        ['Dock 1', '一号船坞'],
        ['Dock 2', '二号船坞'],
        ['Paint shop', '涂装车间'],
      ],
      first: (i) => ({ onOff: i % 5 === 4 ? '0' : '1' }),
    }),
}
addFamily(airCompressor)

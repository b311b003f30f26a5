import type { Words } from '../model/machines'

/** Why a heat pump fails in this way, and what helps. */
export const advice: Readonly<Record<string, readonly [why: Words, what: Words]>> = {
  P0: [
    [
      'Too little water passes the heat exchanger, or there is too much refrigerant.',
      '换热器水流量不足，或制冷剂过多。',
    ],
    [
      'Clean the water filter and open all valves. Then switch the unit on again.',
      '清洗水过滤器并打开全部阀门，再重新开机。',
    ],
  ],
  E8: [
    ['The pump stands still, or there is air in the water.', '水泵未运行，或水路中有空气。'],
    ['See that the pump runs, and let the air out.', '检查水泵运行情况并排气。'],
  ],
  E3: [
    ['The sensor is loose or broken.', '传感器松动或损坏。'],
    ['Plug it in again. If the fault stays, have it replaced.', '重新插接，如故障仍存在请更换传感器。'],
  ],
  '1E5': [
    ['The sensor is loose or broken.', '传感器松动或损坏。'],
    ['The unit works on. Have the sensor replaced at the next service.', '机组可继续运行，请在下次维保时更换传感器。'],
  ],
  Pb: [
    ['It is cold, and the water stands still.', '气温较低且水路静止。'],
    ['Leave the unit under power: it keeps its water from freezing.', '请保持机组通电，机组会自动防冻。'],
  ],
}

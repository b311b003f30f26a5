import type { Words } from '../model/machines'

/** What a fault of a chiller or an air compressor means, and what it mostly comes from. */
export const advice: Readonly<Record<string, readonly [what: Words, why: Words]>> = {
  C01: [
    ['The pressure in the condenser went over its limit, and the unit stopped.', '冷凝压力超过上限，机组已停机。'],
    [
      'Too little cooling water, a dirty condenser or air in the refrigerant.',
      '冷却水流量不足、冷凝器结垢或存在不凝性气体。',
    ],
  ],
  C02: [
    ['No chilled water flows through the evaporator, and the unit stopped.', '蒸发器无冷冻水流过，机组已停机。'],
    ['The pump stands still, a valve is shut or the strainer is clogged.', '水泵未运行、阀门关闭或过滤器堵塞。'],
  ],
  C03: [
    ['The gas leaves the compressor too hot.', '压缩机排气温度过高。'],
    ['Refrigerant is missing, or the injection valve does not open.', '制冷剂不足或喷液阀未开启。'],
  ],
  C04: [
    ['The compressor gets too little oil.', '压缩机供油不足。'],
    ['The oil filter is clogged, or oil is missing.', '油过滤器堵塞或缺油。'],
  ],
  C05: [
    ['The sensor of the return water tells no sensible temperature.', '回水温度传感器读数异常。'],
    ['A loose plug or a broken cable.', '接头松动或线缆损坏。'],
  ],
  C06: [
    ['The unit works with less refrigerant than it should.', '机组制冷剂低于正常水平。'],
    ['A small leak. Look for oil at the joints.', '存在微漏，请检查接头处是否有油迹。'],
  ],
  K01: [
    ['The motor took too much current, and the compressor stopped.', '主机电流过大，空压机已停机。'],
    ['Low voltage, worn bearings or a clogged oil separator.', '电压过低、轴承磨损或油分堵塞。'],
  ],
  K02: [
    ['The air left the compressor too hot, and it stopped.', '排气温度过高，空压机已停机。'],
    ['The cooler is dirty, oil is missing or the room is too warm.', '冷却器脏堵、缺油或环境温度过高。'],
  ],
  K03: [
    ['Air passes the oil separator badly.', '油分离器压差过大。'],
    ['The separator has reached its age.', '油分离器已到更换周期。'],
  ],
  K04: [
    ['The compressed air is too damp.', '压缩空气含水过高。'],
    ['The dryer is overloaded, or its drain is blocked.', '干燥机超负荷或排水堵塞。'],
  ],
  K05: [
    ['The air filter lets too little air pass.', '空气滤芯进气阻力过大。'],
    ['Dust. Replace the filter.', '积尘，请更换滤芯。'],
  ],
}

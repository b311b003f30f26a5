/** The words of the cloud's codes, in both languages. */
const words = (...rows: [value: string, en: string, cn: string][]) =>
  Object.fromEntries(rows.map(([value, en, cn]) => [value, { 'en-US': en, 'zh-CN': cn }]))

/**
 * Maps a code to its label in two languages, grouped under the name of the field or list that the
 * code belongs to. `words` keys its rows by code, so `deviceStatus['1']['en-US']` is "Running"; of
 * two rows with the same code in one group only the later would remain. A code has meaning only
 * within its group: '1' is Fan in `runMode` but Free cooling in `hrv_runMode`. Labels do not lead
 * back to codes, as '3' and '6' of `deviceStatus` both read Off. JavaScript lists whole-number
 * keys first, ascending, so a loop over `deviceType` starts with '100', not 'indoor'.
 */
export const dictionaries = {
  /** texts of the app that were reworded since its last version */
  '': {},
  /** why a unit is offline */
  device_fault_cause: words(['OTHER', 'No signal', '无信号'], ['POWER', 'No power', '断电']),
  deviceStatus: words(
    ['0', 'Offline', '离线'],
    ['1', 'Running', '运行'],
    ['2', 'Fault', '故障'],
    ['3', 'Off', '关机'],
    ['6', 'Off', '关机'],
  ),
  runMode: words(
    ['1', 'Fan', '送风'],
    ['2', 'Cool', '制冷'],
    ['3', 'Heat', '制热'],
    ['6', 'Dry', '除湿'],
    ['7', 'Auto', '自动'],
    ['cool', 'Cool', '制冷'],
    ['heat', 'Heat', '制热'],
    ['fan', 'Fan', '送风'],
    ['dry', 'Dry', '除湿'],
    ['automatic', 'Auto', '自动'],
    ['heatexchange', 'Heat exchange', '热交换'],
    ['freeRefrigeration', 'Free cooling', '免费制冷'],
    ['bypass', 'Bypass', '旁通'],
  ),
  'heatpump-runMode': words(
    ['2', 'Cool', '制冷'],
    ['3', 'Heat', '制热'],
    ['4', 'Hot water', '制热水'],
    ['7', 'Auto', '自动'],
  ),
  hrv_runMode: words(
    ['1', 'Free cooling', '免费制冷'],
    ['2', 'Heat exchange', '热交换'],
    ['3', 'Bypass', '旁通'],
    ['7', 'Auto', '自动'],
  ),
  faultLevel: words(
    ['1', 'Critical', '严重'],
    ['2', 'Moderate', '一般'],
    ['3', 'Minor', '轻微'],
    ['4', 'Notice', '提示'],
  ),
  deviceType: words(
    ['indoor', 'Indoor unit', '室内机'],
    ['outdoor', 'Outdoor unit', '室外机'],
    ['heatingUnit', 'Heat pump', '热泵采暖机'],
    ['heatingWaterUnit', 'Water heater', '热泵热水机'],
    ['moduleUnit', 'Modular machine', '模块机'],
    ['chiller', 'Chiller', '冷水机组'],
    ['airCompressor', 'Air compressor', '空压机'],
    ['elevator', 'Lift', '电梯'],
    // types of projects
    ['129', 'VRF', '多联机'],
    ['fjjngz', 'VRF, energy retrofit', '多联机节能改造'],
    ['201', 'Chiller', '水机'],
    ['sjjngz', 'Chiller, energy retrofit', '水机节能改造'],
    ['203', 'Heat pump', '热泵'],
    ['135', 'Heat pump', '热泵'],
    ['299', 'Air compressor', '空压机'],
    ['zir', 'Integrated project', '项目集'],
    ['100', 'Lift', '电梯'],
    ['fengjipanguan', 'Fan coil', '风机盘管'],
  ),
  allEnumList: words(
    ['heatpump-masterType-moduleUnit', 'Modular machine', '模块机'],
    ['heatpump-masterType-heatingUnit', 'Heat pump', '采暖机'],
    ['heatpump-masterType-heatingWaterUnit', 'Water heater', '热水机'],
  ),
  'theme-mode': words(['light', 'Light', '浅色'], ['dark', 'Dark', '深色']),
  /** the languages in which this cloud answers */
  language: words(['cn', '简体中文', '简体中文'], ['en', 'English', 'English']),
}

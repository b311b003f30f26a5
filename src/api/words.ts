/*
 * Maps codes that the cloud sends to the keys of translated texts. The outer table is looked up by
 * the name of a dictionary, the inner one by the code, and the result still has to be translated.
 * Smaller tables are kept apart where several dictionaries share them.
 */
import type { ProjectType } from '@/config/kinds'
import type { TextKey } from '@/locale'

type Words = Readonly<Record<string, TextKey>>

/**
 * Shared by `runMode` and `heatpump-runMode`, so a change here shows in both.
 */
const modes: Words = {
  1: 'page.task.detail.wind',
  2: 'page.task.detail.cool',
  3: 'page.task.detail.heat',
  6: 'page.task.detail.dry',
  7: 'page.task.detail.auto',
}
/**
 * Not to be merged with `modes`, as the same code differs: 1 is wind there and free cooling here.
 */
const air: Words = {
  1: 'dict.freeCooling',
  2: 'page.task.detail.heatSwap',
  3: 'page.task.detail.pangTong',
  7: 'page.task.detail.auto',
}

/**
 * The key type makes the compiler demand a word for each `ProjectType`, besides the three codes
 * that are named here in addition.
 */
const projectTypes: Readonly<Record<ProjectType | 'fjjngz' | 'sjjngz' | 'zir', TextKey>> = {
  100: 'page.lift.name',
  129: 'page.user.zefDevice',
  135: 'dict.heatPumps',
  201: 'page.user.waterDevice',
  203: 'dict.heatPumps',
  299: 'page.user.airCompressorDevice',
  fengjipanguan: 'pages.user.index.风机盘管',
  fjjngz: 'dict.vrfRetrofit',
  sjjngz: 'dict.chillerRetrofit',
  zir: 'page.user.zir',
}

/** What the cloud's codes are called where its dictionaries have no word, or are not there yet. */
export const ownWords: Readonly<Record<string, Words>> = {
  deviceStatus: {
    0: 'page.task.detail.outline',
    1: 'dict.running',
    2: 'page.device.edit.fault',
    3: 'dict.off',
    6: 'dict.off',
  },
  // indoor units send numbers, what the home counts has names
  runMode: {
    ...modes,
    fan: modes[1]!,
    cool: modes[2]!,
    heat: modes[3]!,
    dry: modes[6]!,
    automatic: modes[7]!,
    freeRefrigeration: air[1]!,
    heatexchange: air[2]!,
    bypass: air[3]!,
  },
  hrv_runMode: air,
  'heatpump-runMode': { ...modes, 4: 'pages.heatPump-device.filter.realtimeStatus.制热水' },
  faultLevel: {
    1: 'page.heatpump.faultNotify.faultLevel1',
    2: 'page.heatpump.faultNotify.faultLevel2',
    3: 'page.heatpump.faultNotify.faultLevel3',
    4: 'page.heatpump.faultNotify.faultLevel4',
  },
  deviceType: projectTypes,
  allEnumList: {
    'heatpump-masterType-moduleUnit': 'page.heatpump.moduleUnit',
    'heatpump-masterType-heatingUnit': 'page.heatpump.keepWarn',
    'heatpump-masterType-heatingWaterUnit': 'page.heatpump.hotWater',
  },
  'theme-mode': { light: 'dict.light', dark: 'dict.dark' },
}

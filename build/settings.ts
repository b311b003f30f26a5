/**
 * Everything that differs between markets and environments, in one place. A build takes each value from the environment
 * variable named beside it, else the default, which works with the local cloud. A base address may be complete
 * ("https://host/api/"), a path on the app's own origin ("/api/"), or ":+1/api/" for the next port of the app's host.
 *
 * ORIGIN ("https://host") completes those that are not: a packed app has no origin of its own at which a cloud answers.
 */
export interface Settings {
  /** MARKET: "cn" for the domestic build, anything else for the overseas one */
  LANG: 'cn' | 'en'
  /** CLOUD_ENV: "dev", "uat" or "prod" */
  CLOUD_ENV: string
  /** PACK_ENV: push messages are followed only when it is "prod" in the domestic build */
  PACK_ENV: string
  /** CLOUD_CN, CLOUD_EN, CLOUD_EU: base address of each service centre in this build's environment */
  ADDRESSES: Record<string, string> & { en: string }
  /** DICT_URL: the dictionary service; by default it is reached through the cloud */
  DICT_URL: string
  /** STAT_URL, STAT_KEY: the usage-event collector and the app's key there */
  STAT_URL: string
  STAT_KEY: string
  /** CHAT_URL: the assistant's service; its token stays in the cloud */
  CHAT_URL: string
  /**
   * SPEECH_API_BASE: turns speech into text. It is a gateway of the cloud, which checks the session and adds the key of
   * the service behind it: a key inside the app could be read by everybody
   */
  SPEECH_API_BASE: string
  /** SERVICE_URL, DEMO_URL: the customer-service page and the demo application */
  SERVICE_URL: string
  DEMO_URL: string
  /** PDF_VIEWER: the web page that shows a report */
  PDF_VIEWER: string
  /** SHORTCUT_URL: the web page that puts a shortcut on the phone's home screen */
  SHORTCUT_URL: string
  /** MAP_URL, MAP_KEY: the map service, for its tiles and its places, and the app's key there */
  MAP_URL: string
  MAP_KEY: string
  /** MAP_CENTRE: where the map opens when no place is known; longitude, latitude */
  MAP_CENTRE: string
  /** HOTLINE: the number dialled when a page names none */
  HOTLINE: string
  /** GRID_HOTLINE: the customer service of the grid company; without it the help points to the bill */
  GRID_HOTLINE: string
  /** REPORT_SERIES: the series of multi-split systems for which reports are written, such as "S5, S6" */
  REPORT_SERIES: string
  /** MAKER_LOGO: the picture at the end of the domestic "Me" tab */
  MAKER_LOGO: string
  /** FILING_NUMBER, FILING_URL: the domestic build's entry in the national register of web services, and the register */
  FILING_NUMBER: string
  FILING_URL: string
  /** STORE_ID: the app in the App Store, where an iPhone gets newer builds */
  STORE_ID: string
  /** DEMO_PROJECT: the code of the demonstration project, whose energy home shows fixed figures */
  DEMO_PROJECT: string
  /** RSA_PUBLIC_KEY: protects passwords on their way; one line of Base64. By default the local cloud's own key */
  RSA_PUBLIC_KEY: string
  /** SHOW_WATER: "0" hides the choice of equipment kind in the "Me" tab */
  SHOW_WATER: boolean
}

export function settings(env: Record<string, string | undefined>, localKey: string): Settings {
  const at = (address: string) => {
    if (!env.ORIGIN || !address || /^https?:/.test(address)) return address
    const origin = new URL(env.ORIGIN)
    const next = /^:\+(\d+)(.*)$/.exec(address)
    // a cloud without a port of its own has one address for all centres
    if (next && origin.port) origin.port = String(Number(origin.port) + Number(next[1]))
    return new URL(next?.[2] ?? address, origin).href
  }
  return {
    LANG: env.MARKET === 'cn' ? 'cn' : 'en',
    CLOUD_ENV: env.CLOUD_ENV || 'prod',
    PACK_ENV: env.PACK_ENV || 'local',
    ADDRESSES: {
      cn: at(env.CLOUD_CN || '/api/'),
      en: at(env.CLOUD_EN || '/api/'),
      eu: at(env.CLOUD_EU || ':+1/api/'),
    },
    DICT_URL: at(env.DICT_URL || '/api/'),
    STAT_URL: at(env.STAT_URL || ''),
    STAT_KEY: env.STAT_KEY || '00000000000000000000000000000000',
    CHAT_URL: at(env.CHAT_URL || '/'),
    SPEECH_API_BASE: at(env.SPEECH_API_BASE || '/'),
    SERVICE_URL: at(env.SERVICE_URL || '/ics-webpage/AIService'),
    DEMO_URL: at(env.DEMO_URL || '/static-apps/vom-app/h5#/'),
    PDF_VIEWER: at(env.PDF_VIEWER || '/static-apps/vom-pdf-viewer/h5'),
    SHORTCUT_URL: at(env.SHORTCUT_URL || '/static-apps/vom-app-shortcut/h5'),
    MAP_URL: at(env.MAP_URL || '/map'),
    MAP_KEY: env.MAP_KEY || '00000000000000000000000000000000',
    MAP_CENTRE: env.MAP_CENTRE || (env.MARKET === 'cn' ? '120.17,30.25' : '9.99,53.54'),
    HOTLINE: env.HOTLINE || '400-000-0000',
    GRID_HOTLINE: env.GRID_HOTLINE || '',
    REPORT_SERIES: env.REPORT_SERIES || '',
    MAKER_LOGO: env.MAKER_LOGO || '/static/images/maker-logo.svg',
    FILING_NUMBER: env.FILING_NUMBER || '00000000',
    FILING_URL: env.FILING_URL || 'https://beian.miit.gov.cn/',
    STORE_ID: env.STORE_ID || '',
    DEMO_PROJECT: env.DEMO_PROJECT || '',
    RSA_PUBLIC_KEY: env.RSA_PUBLIC_KEY || localKey,
    SHOW_WATER: env.SHOW_WATER !== '0',
  }
}

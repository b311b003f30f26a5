import { api } from '@/api/client'
import { lang, type TextKey } from '@/locale'

const LANGUAGES: Record<string, string | undefined> = {
  'zh-Hans': 'zh-CN',
  en: 'en-US',
  'zh-Hant': 'zh-TW',
  fr: 'fr-FR',
  es: 'es-ES',
}
const language = () => LANGUAGES[lang()] ?? lang()

/** What users agree to: the name of each text, and who keeps it. */
export const agreements = {
  user: { name: 'page.login.userProtocal', ask: () => api.getProtocolPermission({ language: language() }) },
  privacy: {
    name: 'page.login.privacyProtocal',
    ask: (id?: string) => api.getProtocolDetail({ language: language(), id }),
    // the others end their lines with this space; here it is one
    spaces: true,
  },
  version: { name: 'page.user.protocol', ask: (id?: string) => api.getProtocolDetail({ language: language(), id }) },
  closing: { name: 'page.user.destoryPolicy', ask: () => api.getProtocolDestory({ language: language() }) },
  aftersale: {
    name: 'page.guide.helper.afterSaleAgreement',
    ask: () => api.getProtocolAftersale({ language: lang() === 'en' ? 'en-US' : 'zh-CN', agreementName: 'aftersale' }),
  },
} satisfies Record<string, { name: TextKey; ask: (id?: string) => unknown; spaces?: true }>

export type Agreement = keyof typeof agreements

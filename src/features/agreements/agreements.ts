import { api } from '@/api/client'
import { cloudLang, type TextKey, textLang } from '@/locale'

/** The agreements: the name of each, and the call that loads its text. */
export const agreements = {
  user: { name: 'page.login.userProtocal', ask: () => api.getProtocolPermission({ language: cloudLang() }) },
  privacy: {
    name: 'page.login.privacyProtocal',
    ask: (id?: string) => api.getProtocolDetail({ language: cloudLang(), id }),
    // "&nbsp;" is a space in this text; in the others it ends a line
    spaces: true,
  },
  version: { name: 'page.user.protocol', ask: (id?: string) => api.getProtocolDetail({ language: cloudLang(), id }) },
  closing: { name: 'page.user.destoryPolicy', ask: () => api.getProtocolDestory({ language: cloudLang() }) },
  aftersale: {
    name: 'page.guide.helper.afterSaleAgreement',
    ask: () => api.getProtocolAftersale({ language: cloudLang(textLang()), agreementName: 'aftersale' }),
  },
} satisfies Record<string, { name: TextKey; ask: (id?: string) => unknown; spaces?: true }>

export type Agreement = keyof typeof agreements

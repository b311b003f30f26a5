/** A password as it travels: encrypted in one of two ways. */
export interface SealedPassword {
  mode?: 'RSA'
  key?: string
  /**
   * `false` fits here as well as text, so code that reads this field has to rule it out first.
   */
  password: string | false
}

export interface CodeAsk {
  purpose: string
  applicationId: number
  phone?: string
  personalEmail?: string
}

interface AgreementContent {
  id?: string
  title?: string
  /** HTML */
  content: string
}

/**
 * The address is called `email` here but `personalEmail` in `CodeAsk` and in the calls that
 * register, so one record cannot serve both steps unchanged.
 */
interface CodeCheck {
  purpose: string
  verificationCode: string
  phone?: string
  email?: string
}
/**
 * Shared by registering and by retrieving a password: both carry the verification code, and both
 * must send `agree`.
 */
type NewAccount = SealedPassword & { agree: boolean; verificationCode: string }

export interface SessionCalls {
  getLocationList(): { code: string; name: string }[]
  checkPhoneCode(ask: CodeCheck): unknown
  checkEmailCode(ask: CodeCheck): unknown
  register(ask: NewAccount & { phone: string }): unknown
  registerByEmail(ask: NewAccount & { personalEmail: string; countryCode: string }): unknown
  retrievePassword(ask: NewAccount & { phone: string }): unknown
  retrievePasswordByEmail(ask: NewAccount & { personalEmail: string; countryCode: string }): unknown
  getIPRegion(): { regionCode: string }
  /** these answer with the session's token */
  loginByAccount(ask: SealedPassword & { personalEmail?: string; phone?: string }): string
  loginByPhonePwd(ask: SealedPassword & { phone: string }): string
  login(ask: { phone: string; verificationCode: string }): string
  /**
   * Either key may be missing, so check both before using them; the dots in the names call for
   * bracket access.
   */
  getDemoUser(): Partial<Record<'biz.ignore.demo.account' | 'biz.ignore.demo.password', string>>
  /**
   * Here the token sits in a record under `ssoSession`, while the three sign-in calls above give
   * it as bare text.
   */
  visitorLogin(): { ssoSession: string }
  getCheckCode(ask: CodeAsk): unknown
  getCheckEmailCode(ask: CodeAsk): unknown
  checkUserHasProject(): boolean
  /** the newest first */
  getProtocolList(): { id: string; title: string; readStatus: number }[]
  saveLatestVersion(ask: { serviceAgreementId: string }): unknown
  getProtocolPermission(ask: { language: string }): AgreementContent
  getProtocolDetail(ask: { language: string; id?: string }): AgreementContent
  getProtocolDestory(ask: { language: string }): AgreementContent
  getProtocolAftersale(ask: { language: string; agreementName: 'aftersale' }): AgreementContent
}

import {
  type IndustryChoice,
  type IndustryLists,
  toIndustryLists,
} from '@/features/settings/rules/industryChoice'
import { getDmsDocument } from '@/foundation/core/commonDataInterface'
import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import { maker } from '@/foundation/core/maker'
import { finalFormOf } from '@/foundation/session/signIn'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { getInitConfigList, type IndustryDefaults } from '@/foundation/session/industry/configTree'

export const SmsType = { text: 1, voice: 2 } as const
export const RegisterStatus = { done: 1, wrongCode: 2, registered: 3 } as const

const QUIET = { ignoreError: true }

export async function saveProspectiveUser(cellphone: string): Promise<number | undefined> {
  const reply = await diraServices.fullPathHttpPost<Envelope<{ id?: number } | null>>(
    `${ServerConfig.cloudServer}/console/nor/prospectiveUserInfo/saveProspectiveUserInfo.ac`,
    { cellphone },
    QUIET,
  )
  return accepted(reply)?.id ?? undefined
}

interface CodeRequest {
  /** With its prefix in front. */
  cellphone: string
  pre: string
  smsType: number
  smsCode?: string
  clearLastSendTimeFlag?: true
  captchaVerifyParam: string
}

export const askForCode = (request: CodeRequest) =>
  diraServices.postEncode<Envelope>('/getSmsByMv3.ac', {
    ...request,
    verifyCode: maker.smsCheckValue,
  })

/** The back end knows by the session which number the code went to. */
export const checkCode = (smsCode: string) =>
  diraServices.postEncode<Envelope>('/validateSmsCode.ac', { smsCode })

/** The number behind the carrier's token; nothing when the back end does not take it. */
export async function verifyLoginToken(loginToken: string) {
  const { statusCode, object } = await diraServices.postEncode<
    Envelope<{ phone?: string; hasRegister?: boolean } | null>
  >('/loginTokenVerify.ac', { loginToken })
  if (statusCode !== RegisterStatus.done || !object?.phone) return undefined
  return { phone: object.phone, hasRegister: Boolean(object.hasRegister) }
}

export async function getCommonIndustry(): Promise<IndustryLists> {
  const reply = await diraServices.fullPathHttpPost<Envelope<IndustryLists>>(
    `${ServerConfig.cloudServer}/crmf/zel/merchantCertificate/getCommonIndustry.ac`,
    undefined,
    QUIET,
  )
  return toIndustryLists(accepted(reply, '获取行业数据失败'))
}

/** Opens account and company. It may be sent again until the first sign-in. */
export async function registerCompany(cellphone: string, digest: string, choice: IndustryChoice) {
  const body = { cellphone, password: await finalFormOf(digest), ...choice }
  accepted(await diraServices.post<Envelope>('/registerByMobile.ac', body), '注册失败')
}

/** Stores the settings with which a company of this trade starts. It needs the new session. */
export async function registerInitConfig(industry: string, industryAttribute: string) {
  const configInitList = await getDmsDocument<IndustryDefaults[]>('customerInit')
  const settings = getInitConfigList(configInitList, industry, industryAttribute)
  const path = '/admin/system/companyConfig/saveCompanyConfigList.ac'
  accepted(await diraServices.post<Envelope>(path, settings, QUIET))
}

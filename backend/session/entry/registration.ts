import { html } from 'hono/html'
import {
  type Area,
  type Founding,
  openEndpoint,
  type OutsideSection,
  serverEndpoint,
} from '../../frame/area'
import type { Database } from '../../frame/database'
import { passesPictureCode } from '../../frame/pictureCode'
import { ok, refuse } from '../../frame/replies'
import { accountsNamed } from '../directory'
import { hashPassword } from '../passwords'
import { changeStaff } from '../staff'
import { findProof, issueProof, passCode, provenNumber, sendCode, useUpProof } from './proofs'

/** What the app's build sends as `verifyCode`. */
const CHECK_VALUE = 'corvioap'
const REGISTERED = 3
const BY_VOICE = 2
const FIRST_COMPANY_ID = 2001
/** Staff ids are the cloud's, not the company's: a device files what it remembers under them. */
const STAFF_IDS_A_COMPANY = 1000

/** What the carrier hands to a phone whose SIM card has this number. It works once. */
export const issueLoginToken = (db: Database, phone: string) =>
  issueProof(db, { phone, purpose: '本机号码', isPassed: true })

const carrier: OutsideSection = {
  id: 'carrier',
  title: '运营商的本机号码认证',
  render: ({ form }) =>
    html`<p>一键注册只在手机上提供。为一个号码签发凭证，交给测试用的手机。</p>
      ${form('issue', '签发凭证', html`<input name="phone" type="tel" aria-label="SIM卡号码" />`)}`,
  actions: {
    issue({ shops, input }) {
      const phone = input.text('phone')
      if (!/^1\d{10}$/.test(phone)) refuse('请输入正确的手机号码')
      return `loginToken：${issueLoginToken(shops.web, phone)}`
    },
  },
}

const register = serverEndpoint('/registerByMobile.ac', (call) => {
  const { shops, input } = call
  const phone = provenNumber(call, '注册')
  if (input.text('cellphone') !== phone) refuse('手机号与验证过的号码不一致')
  const passwordHash = hashPassword(input.text('password') || refuse('请输入密码'))
  const certificate: Founding['certificate'] = {
    industryAttributeId: input.requiredNumber('industryAttributeId'),
    industryId: input.requiredNumber('industryId'),
    customizeIndustry: input.text('customizeIndustry') || undefined,
  }

  const [known] = accountsNamed(shops, phone)
  if (known) {
    // The answer to her first try was lost. She goes on with the password that she typed last.
    const isJustMade = known.staff.registrantFlag && known.staff.lastLoginTime === null
    if (!isJustMade) refuse('该手机号已经注册，请直接登录', { statusCode: REGISTERED })
    changeStaff(known.db, known.staff.id, { passwordHash })
    return ok()
  }

  let id = FIRST_COMPANY_ID
  while (shops[`company${id}`]) id++
  call.found({
    // The number stands for the name until she gives one.
    company: { id, comName: phone, createTime: Date.now() },
    owner: { id: id * STAFF_IDS_A_COMPANY, userName: phone, name: '店主', passwordHash },
    certificate,
  })
  return ok()
})

export const registrationArea: Area = {
  outside: [carrier],
  endpoints: [
    // The stand-in keeps no list of those who might become customers.
    openEndpoint('/console/nor/prospectiveUserInfo/saveProspectiveUserInfo.ac', () =>
      ok({ id: Date.now() }),
    ),

    serverEndpoint('/getSmsByMv3.ac', (call) => {
      const { db, shops, input } = call
      if (input.text('verifyCode') !== CHECK_VALUE) refuse('请求不合法，请更新应用')
      // Where the app has no captcha service, its panel asks for the picture code.
      if (!passesPictureCode(db, input.text('captchaVerifyParam'))) refuse('验证未通过，请重试')
      const phone = input.text('cellphone')
      if (accountsNamed(shops, phone).length) refuse('该手机号已经注册', { statusCode: REGISTERED })
      sendCode(call, phone, '注册', input.number('smsType') === BY_VOICE)
      return ok()
    }),

    serverEndpoint('/validateSmsCode.ac', (call) => {
      passCode(call, '注册')
      return ok()
    }),

    serverEndpoint('/loginTokenVerify.ac', ({ shops, input, headers }) => {
      const token = input.text('loginToken')
      const { phone } = findProof(shops.web, token, '本机号码') ?? refuse('本机号码认证失败')
      useUpProof(shops.web, token)
      const hasRegister = accountsNamed(shops, phone).length > 0
      if (!hasRegister) {
        const proof = issueProof(shops.web, { phone, purpose: '注册', isPassed: true })
        headers.set('ZELSessionSID', proof)
      }
      return ok({ phone, hasRegister })
    }),

    register,
  ],
}

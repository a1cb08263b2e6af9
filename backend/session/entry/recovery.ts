import { type Area, serverEndpoint, type Shops } from '../../frame/area'
import { passesPictureCode } from '../../frame/pictureCode'
import { ok, refuse } from '../../frame/replies'
import { accountsNamed } from '../directory'
import { hashPassword } from '../passwords'
import { endSessions } from '../sessions'
import { admit } from '../signIn'
import { changeStaff } from '../staff'
import { findProof, passCode, provenNumber, sendCode, useUpProof } from './proofs'

const WRONG = { statusCode: 2 }
const NOT_REGISTERED = { statusCode: 3 }

/** An account name that only looks like the number does not count. */
const holderOf = (shops: Shops, phone: string) =>
  accountsNamed(shops, phone).find(({ staff }) => staff.cellphone === phone) ??
  refuse('该手机号尚未注册', NOT_REGISTERED)

export const recoveryArea: Area = {
  endpoints: [
    serverEndpoint('/rePassSMSByM.ac', (call) => {
      const { db, shops, input } = call
      if (!passesPictureCode(db, input.text('captcha'))) refuse('图片验证码不正确', WRONG)
      sendCode(call, holderOf(shops, input.text('cellphone')).staff.cellphone, '找回密码')
      return ok()
    }),

    serverEndpoint('/rePassValiSmsCode.ac', (call) => {
      const { shops, session, input } = call
      const asked = findProof(shops.web, session, '找回密码')?.phone
      if (asked !== input.text('pre') + input.text('cellphone')) refuse('验证码不正确', WRONG)
      passCode(call, '找回密码')
      return ok()
    }),

    serverEndpoint('/resetPass.ac', (call) => {
      const { db, staff } = holderOf(call.shops, provenNumber(call, '找回密码'))
      const passwordHash = hashPassword(call.input.text('newPass') || refuse('请输入新密码'))
      return db.transaction(() => {
        endSessions(db, staff.id)
        const reply = admit({ ...call, db }, changeStaff(db, staff.id, { passwordHash }))
        useUpProof(call.shops.web, call.session)
        return reply
      })
    }),
  ],
}

/*
 * Lets someone who forgot a password set a new one in three calls that share a session: ask for a
 * code, pass it, send the password. The proof of the number lies in the web shop, while the
 * account may lie in any company, so each step looks up the holder anew or compares with the
 * proof.
 */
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

/**
 * An account name that only looks like the number does not count. Any company can enter any number
 * for a member, so the company that was registered with it comes first.
 */
function holderOf(shops: Shops, phone: string) {
  const holders = accountsNamed(shops, phone).filter(({ staff }) => staff.cellphone === phone)
  const holder = holders.find(({ staff }) => staff.registrantFlag) ?? holders[0]
  return holder ?? refuse('该手机号尚未注册', NOT_REGISTERED)
}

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
      // The number must be the one that the code was asked for. A session without a live proof
      // gives undefined and fails here too.
      if (asked !== input.text('pre') + input.text('cellphone')) refuse('验证码不正确', WRONG)
      passCode(call, '找回密码')
      return ok()
    }),

    serverEndpoint('/resetPass.ac', (call) => {
      const { db, staff } = holderOf(call.shops, provenNumber(call, '找回密码'))
      const passwordHash = hashPassword(call.input.text('newPass') || refuse('请输入新密码'))
      return db.transaction(() => {
        // Old sessions end before admit signs her in, or the new session would go with them. The
        // holder's database replaces the call's, which may belong to another company.
        endSessions(db, staff.id)
        const reply = admit({ ...call, db }, changeStaff(db, staff.id, { passwordHash }))
        useUpProof(call.shops.web, call.session)
        return reply
      })
    }),
  ],
}

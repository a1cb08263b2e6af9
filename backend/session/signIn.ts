/*
 * Signs staff in and answers questions about their rights. Both ways in end in admit, which checks
 * that the account may be used, opens the session and returns the profile. The ordinary way proves
 * the password first; the demonstration way looks up one fixed account and asks for none.
 */
import type { LoginResult } from '@/foundation/session/types'
import { endpoint, openEndpoint, type OpenCall } from '../frame/area'
import { ok, refuse } from '../frame/replies'
import { VISITOR } from './accounts'
import { companyOf, putWaitingSettingsInForce } from './company'
import { isPassword } from './passwords'
import { rightsOf } from './rights'
import { openSession } from './sessions'
import { findStaff, staffById, type StaffRow } from './staff'

export const SIGN_IN_PATH = '/admin/login.ac'

export function admit({ db, headers }: OpenCall, staff: StaffRow) {
  // refuse ends the call, so these two checks stand before anything is written or any header is
  // set.
  if (!staff.isEnabled) refuse('该帐号已被停用，请联系贵公司负责人')
  if (!staff.isSubAccount) refuse('基础员工不能登录，请联系贵公司负责人设置为子帐号')
  const { id, userName, name, cellphone, registrantFlag, mobileHomeCfg, createTime } = staff
  const cid = companyOf(db).id
  putWaitingSettingsInForce(db)
  headers.set('ZELSessionSID', openSession(db, id))
  headers.set('tz-cid', String(cid))
  headers.set('tz-uid', String(id))
  // Changes only the database. The staff object still holds the earlier time, so firstLogin below
  // is true exactly when that was null.
  db.update('staff', id, { lastLoginTime: Date.now() })
  return ok<LoginResult>({
    userVO: {
      id,
      cid,
      userName: userName ?? cellphone,
      realName: name,
      cellphone,
      registrantFlag: registrantFlag === 1,
      createTime,
    },
    userConfigVO: { userId: id, cid, mobileHomeCfg },
    firstLogin: staff.lastLoginTime === null,
  })
}

export const signInEndpoints = [
  openEndpoint(SIGN_IN_PATH, (call) => {
    const staff = findStaff(call.db, call.input.text('userName'))
    // An unknown name and a wrong password lead to the same message, so the reply does not tell
    // which accounts exist.
    const isKnown = staff && isPassword(call.input.text('password'), staff.passwordHash)
    return isKnown ? admit(call, staff) : refuse('帐号或密码错误')
  }),

  openEndpoint('/admin/expLoginForMobile.ac', (call) =>
    admit(call, findStaff(call.db, VISITOR.userName) ?? refuse('体验帐号登录失败')),
  ),

  endpoint('/admin/pubmenu/userAccResource.ac', ({ db, user }) => ok(rightsOf(db, user.id))),

  // Rights are read anew for every request, so there is nothing to rebuild.
  endpoint('/admin/pubresource/refreshAccRecource.ac', () => ok()),

  endpoint('/admin/pubuser/isCompanyRegistrant.ac', ({ db, user }) =>
    ok(staffById(db, user.id).registrantFlag === 1),
  ),
]

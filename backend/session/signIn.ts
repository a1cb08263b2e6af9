import type { LoginResult } from '@/foundation/session/types'
import { endpoint, openEndpoint, type OpenCall } from '../frame/area'
import type { Database } from '../frame/database'
import { ok, refuse } from '../frame/replies'
import { VISITOR } from './accounts'
import { companyOf } from './company'
import { isPassword } from './passwords'
import { openSession } from './sessions'

interface StaffRow {
  id: number
  userName: string
  name: string
  passwordHash: string | null
  rights: string
  registrantFlag: number
  mobileHomeCfg: string | null
  createTime: number
  lastLoginTime: number | null
}

export const SIGN_IN_PATH = '/admin/login.ac'

export const findStaff = (db: Database, userName: string) =>
  db.get<StaffRow>('SELECT * FROM staff WHERE userName = ?', userName)

function admit({ db, headers }: OpenCall, staff: StaffRow) {
  const { id, userName, name, registrantFlag, mobileHomeCfg, createTime } = staff
  const cid = companyOf(db).id
  headers.set('ZELSessionSID', openSession(db, id))
  headers.set('tz-cid', String(cid))
  headers.set('tz-uid', String(id))
  db.update('staff', id, { lastLoginTime: Date.now() })
  return ok<LoginResult>({
    userVO: {
      id,
      cid,
      userName,
      realName: name,
      cellphone: userName,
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
    const isKnown = staff && isPassword(call.input.text('password'), staff.passwordHash)
    return isKnown ? admit(call, staff) : refuse('帐号或密码错误')
  }),

  openEndpoint('/admin/expLoginForMobile.ac', (call) =>
    admit(call, findStaff(call.db, VISITOR.userName) ?? refuse('体验帐号登录失败')),
  ),

  endpoint('/admin/pubmenu/userAccResource.ac', ({ db, user }) =>
    ok<string[]>(JSON.parse(findStaff(db, user.userName)?.rights ?? '[]')),
  ),

  // Rights are read anew for every request, so there is nothing to rebuild.
  endpoint('/admin/pubresource/refreshAccRecource.ac', () => ok()),

  endpoint('/admin/pubuser/isCompanyRegistrant.ac', ({ db, user }) =>
    ok(findStaff(db, user.userName)?.registrantFlag === 1),
  ),
]

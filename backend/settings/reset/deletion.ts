/*
 * Lets the registrant request deletion of the account, confirmed by a texted code, and withdraw
 * the request. Confirming replaces any earlier request, while withdrawing only changes its state.
 * The deletion is a function apart from the endpoints, and isDeletionPending tells whether a
 * request stands.
 */
import { DeletionState, type DeletionRequest } from '@/features/settings/deletion/types'
import { endpoint, type Area, type Call } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok, refuse } from '../../frame/replies'
import { checkSmsCode, sendSmsCode } from '../../frame/sms'
import { clearParts, RESET_PARTS } from './reset'
import { registrantOf } from '../../session/staff'

const CODE_DIGITS = 6

const requestOf = (db: Database) =>
  db.get<DeletionRequest>('SELECT reason, state FROM accountDeletion')
/**
 * No request and a withdrawn one both give false.
 */
export const isDeletionPending = (db: Database) => requestOf(db)?.state === DeletionState.submitted

/** What happens when the 72 hours have passed. */
export function deleteAccount(db: Database, rooms: Area[]): void {
  // The staff rows stay, but disabled and without a password, and dropping the sessions ends
  // current logins. Removing the request as well makes isDeletionPending false again.
  clearParts(db, rooms, RESET_PARTS)
  db.exec(`UPDATE staff SET passwordHash = NULL, isEnabled = 0;
    DELETE FROM session; DELETE FROM accountDeletion`)
}

/**
 * Sending and checking both build the addressee here, so the phone and purpose are the same for
 * each. The phone comes from the registrant's record, not from the input.
 */
function addresseeOf({ db, user, shop }: Call) {
  if (shop === 'experience') refuse('体验帐号不能注销')
  const { id, cellphone } = registrantOf(db)
  if (id !== user.id) refuse('只有注册人本人才能注销账号')
  return { phone: cellphone, purpose: '注销账号' }
}

const pathOf = (action: string) => `/admin/system/logout/${action}.ac`

export const deletionArea: Area = {
  schema: `
    -- At most one row.
    CREATE TABLE accountDeletion (reason TEXT NOT NULL, state INTEGER NOT NULL);`,
  endpoints: [
    endpoint(pathOf('getLogoutState'), ({ db, user }) =>
      ok(registrantOf(db).id === user.id ? requestOf(db) : { state: DeletionState.barred }),
    ),

    endpoint(pathOf('getSmsForLogout'), (call) => {
      const addressee = addresseeOf(call)
      if (call.input.text('cellphone') !== addressee.phone) refuse('手机号和注册人手机号不一致')
      sendSmsCode(call.db, addressee, CODE_DIGITS)
      return ok(undefined, '验证码发送成功')
    }),

    endpoint(pathOf('logoutConfirm'), (call) => {
      const { db, input } = call
      const addressee = addresseeOf(call)
      // Checked before the code, so that a forgotten reason does not use the code up.
      const reason = input.text('reason') || refuse('请填写注销原因')
      checkSmsCode(db, addressee, input.text('smsCode'))
      // Clearing first keeps the table to one row and lets a withdrawn request be submitted again.
      db.run('DELETE FROM accountDeletion')
      db.insert('accountDeletion', { reason, state: DeletionState.submitted })
      return ok()
    }),

    endpoint(pathOf('cancelLogout'), (call) => {
      addresseeOf(call)
      call.db.run('UPDATE accountDeletion SET state = ?', DeletionState.withdrawn)
      return ok(undefined, '已撤回注销')
    }),
  ],
}

import { endpoint, type Area, type Call, type ResetPart } from '../../frame/area'
import type { Database } from '../../frame/database'
import { wallClock } from '../../frame/days'
import { ok, refuse } from '../../frame/replies'
import { checkSmsCode, sendSmsCode } from '../../frame/sms'
import { registrantOf } from '../../session/staff'

export const RESET_PARTS: ResetPart[] = ['businessRecord', 'goods', 'client', 'supplier']

const RESETS_A_DAY = 3
const NOT_THE_REGISTRANT = 3

/** Later rooms first, since their rows name those of the earlier ones. */
export function clearParts(db: Database, rooms: Area[], parts: ResetPart[]): void {
  const lists = rooms.flatMap((room) => room.resets ?? []).reverse()
  for (const part of parts) {
    for (const table of lists.flatMap((list) => list[part] ?? [])) db.run(`DELETE FROM ${table}`)
  }
}

function addresseeOf({ db, user, shop }: Call) {
  if (shop === 'experience') refuse('体验帐号不能重置系统')
  const { id, cellphone } = registrantOf(db)
  if (id !== user.id) refuse('只有注册人本人才能重置系统', { statusCode: NOT_THE_REGISTRANT })
  return { phone: cellphone, purpose: '系统重置' }
}

/** Uses the code up, and gives what is to be cleared. */
function admit(call: Call): ResetPart[] {
  const { db, input } = call
  const addressee = addresseeOf(call)
  if (!input.flag('goodsDelConfirm')) refuse('请选择带红色星号的选项！')
  if (!input.flag('businessRecord')) refuse('请选择清除业务数据')
  checkSmsCode(db, addressee, input.text('smsCode'))
  return RESET_PARTS.filter((part) => input.flag(part))
}

const pathOf = (action: string) => `/admin/system/reset/${action}.ac`

export const resetArea = (rooms: Area[]): Area => ({
  schema: 'CREATE TABLE systemResets (day TEXT NOT NULL);',
  endpoints: [
    endpoint('/admin/pubuser/getRegisterUserMaskPhone.ac', ({ db }) => {
      const { cellphone } = registrantOf(db)
      return new Response(`${cellphone.slice(0, 3)}****${cellphone.slice(7)}`)
    }),

    endpoint(pathOf('getSmsForReset'), 'systemResetEdit', (call) => {
      const addressee = addresseeOf(call)
      if (call.input.text('regesterCellphone') !== addressee.phone) {
        refuse('手机号和注册人手机号不一致', { statusCode: NOT_THE_REGISTRANT })
      }
      sendSmsCode(call.db, addressee)
      return ok()
    }),

    // Its 0 is a warning that the user may pass, so the code is left for the reset to check.
    endpoint(pathOf('needConformReset'), 'systemResetEdit', (call) => {
      const drafts = call.db.value<number>('SELECT count(*) FROM documents WHERE state = 1')
      if (drafts) refuse(`还有${drafts}张草稿单没有完成，它们也会被清除。是否继续？`)
      return ok()
    }),

    endpoint(pathOf('resetConfirm'), 'systemResetEdit', (call) => {
      const { db, user } = call
      const parts = admit(call)
      const day = wallClock(Date.now()).format('YYYY-MM-DD')
      const done = db.value<number>('SELECT count(*) FROM systemResets WHERE day = ?', day) ?? 0
      if (done >= RESETS_A_DAY) refuse(`一天最多重置系统${RESETS_A_DAY}次`)
      db.insert('systemResets', { day })
      clearParts(db, rooms, parts)
      // A client's points may have been set to less than her documents had brought.
      db.run('UPDATE clients SET baseScore = 0 WHERE baseScore < 0')
      // The colleagues' phones still show what is gone.
      db.run('DELETE FROM session WHERE userId != ?', user.id)
      return ok()
    }),
  ],
})

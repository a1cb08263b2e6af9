/*
 * Changes a member's phone number in four calls that must come in order: send a code to the old
 * number, confirm it, send a code to the new number, change. Progress is kept in one
 * `numberChanges` row for each user who makes a change, and it expires 20 minutes after the first
 * call. The later calls read it through `changeOf`, which refuses if it is missing or expired.
 */
import { type Area, type Call, endpoint } from '../../frame/area'
import { passesPictureCode } from '../../frame/pictureCode'
import { ok, Refusal, refuse } from '../../frame/replies'
import { checkSmsCode, sendSmsCode } from '../../frame/sms'
import { changeStaff, findStaff, toCompanyUser } from '../../session/staff'
import { memberToChange } from './members'

const WRONG_CODE = 2
const ERROR = 3
const LIFE_MINUTES = 20

/**
 * A code is sent and checked with the same pair of phone and purpose, so both steps for a number
 * must use the same helper.
 */
const ofOld = (phone: string) => ({ phone, purpose: '更换手机号' })
const ofNew = (phone: string) => ({ phone, purpose: '绑定手机号' })

interface NumberChange {
  oldCellphone: string
  isConfirmed: number
  newCellphone: string | null
}

/** The later steps name no number: they go on with what this user began. */
const changeOf = ({ db, user }: Call) =>
  db.get<NumberChange>(
    'SELECT * FROM numberChanges WHERE id = ? AND expiresAt > ?',
    user.id,
    Date.now(),
  ) ?? refuse('请先验证原手机号')

/**
 * Adds a status code to a refusal thrown by `work` and keeps its message; other errors pass
 * unchanged. `work` must be synchronous, since a rejected promise would not be caught here.
 */
function refusingWith(statusCode: number, work: () => void): void {
  try {
    work()
  } catch (error) {
    if (error instanceof Refusal) refuse(error.message, { statusCode })
    throw error
  }
}

function sendOldCode(call: Call) {
  const { db, input, user } = call
  const phone = input.text('oldCellphone')
  refusingWith(ERROR, () => {
    // A number that belongs to nobody, or to a member whom the user may not change, is refused
    // before a message goes out.
    memberToChange(call, findStaff(db, phone)?.id ?? refuse('该手机号不属于任何员工'))
    sendSmsCode(db, ofOld(phone))
  })
  const sql = 'REPLACE INTO numberChanges (id, oldCellphone, expiresAt) VALUES (?, ?, ?)'
  // REPLACE discards the user's earlier attempt, so `isConfirmed` is 0 and `newCellphone` null
  // again. The deadline is 20 * 60,000 = 1,200,000 ms from now, and no later step extends it.
  db.run(sql, user.id, phone, Date.now() + LIFE_MINUTES * 60_000)
  return ok()
}

function confirmOldCode(call: Call) {
  const { db, input, user } = call
  const { oldCellphone } = changeOf(call)
  refusingWith(WRONG_CODE, () => checkSmsCode(db, ofOld(oldCellphone), input.text('oldSmsCode')))
  db.update('numberChanges', user.id, { isConfirmed: 1 })
  return ok()
}

function sendNewCode(call: Call) {
  const { db, input, user } = call
  // After this refusal the app shows the same picture.
  if (!passesPictureCode(db, input.text('verifyCode'), { staysWhenWrong: true }))
    refuse('图片验证码不正确，可点击图片换一张', { statusCode: WRONG_CODE })
  const newCellphone = input.text('cellphone')
  refusingWith(ERROR, () => {
    if (!changeOf(call).isConfirmed) refuse('请先验证原手机号')
    if (findStaff(db, newCellphone)) refuse('该手机号已被使用')
    sendSmsCode(db, ofNew(newCellphone))
  })
  // Stored only after the checks and the sending have succeeded.
  db.update('numberChanges', user.id, { newCellphone })
  return ok()
}

function changeNumber(call: Call) {
  const { db, input, user } = call
  const staff = memberToChange(call, input.requiredNumber('userId'))
  const { oldCellphone, newCellphone } = changeOf(call)
  // The confirmed number must be the present number of this very member; otherwise a confirmation
  // for one member would serve to change another.
  if (staff.cellphone !== oldCellphone || input.text('oldCellphone') !== oldCellphone)
    refuse('请先验证原手机号')
  // `sendNewCode` writes this column only once `isConfirmed` is set, so a number here also proves
  // that the old one was confirmed.
  const cellphone = newCellphone ?? refuse('请先获取短信验证码')
  refusingWith(WRONG_CODE, () => checkSmsCode(db, ofNew(cellphone), input.text('smsCode')))
  // The confirmation is used up; another change begins with the first step.
  db.run('DELETE FROM numberChanges WHERE id = ?', user.id)
  return ok(toCompanyUser(changeStaff(db, staff.id, { cellphone })), '手机号修改成功')
}

export const numberChangeArea: Area = {
  schema: `
    -- id is the user who makes the change.
    CREATE TABLE numberChanges (
      id INTEGER PRIMARY KEY,
      oldCellphone TEXT NOT NULL,
      isConfirmed INTEGER NOT NULL DEFAULT 0,
      newCellphone TEXT,
      expiresAt INTEGER NOT NULL
    );
  `,
  endpoints: [
    endpoint('/admin/pubuser/getSmsForValidateOldCellphone.ac', 'userMan', sendOldCode),
    endpoint('/admin/pubuser/validateOldSmsCode.ac', 'userMan', confirmOldCode),
    endpoint('/admin/pubuser/getSmsForUpdateUserPhone.ac', 'userMan', sendNewCode),
    endpoint('/admin/pubuser/updateCellPhone.ac', 'userMan', changeNumber),
  ],
}

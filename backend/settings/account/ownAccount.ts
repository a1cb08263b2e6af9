/*
 * Lets the signed-in user read and change her own record, password and push settings. The handlers
 * work on the id from her session. Changes to the record and the password first pass refuseVisitor
 * and then go through changeStaff, which checks names and raises the lock version. A trigger gives
 * new staff their first business settings, whoever inserts the row.
 */
import type { PushFlags } from '@/features/settings/personal/types'
import { endpoint, type Area, type Call } from '../../frame/area'
import { ok, refuse } from '../../frame/replies'
import { hashPassword, isPassword } from '../../session/passwords'
import { changeStaff, staffById } from '../../session/staff'

/**
 * This text is pasted between single quotes into the trigger below, so no value here may contain a
 * single quote.
 */
const NEW_SETTINGS = JSON.stringify({ defaultLastPrice: 1, showGoodsImg: 1 })
/**
 * The push handlers go through this list, so any other name sent is ignored.
 */
const PUSHES: (keyof PushFlags)[] = ['storeInPush', 'storeOutPush', 'shopPostReportView']

/** Everybody signs in to the demonstration shop with the same account. */
function refuseVisitor({ shop }: Call): void {
  // refuse ends the call, so handlers call this before they write anything.
  if (shop === 'experience') refuse('体验帐号不能修改帐号信息')
}

/** What a user keeps for herself: her record, her password and her personal settings. */
export const ownAccountArea: Area = {
  schema: `
    CREATE TABLE mutedPushes (
      userId INTEGER NOT NULL REFERENCES staff ON DELETE CASCADE,
      name TEXT NOT NULL,
      PRIMARY KEY (userId, name)
    );
    -- A new colleague quotes a client the price that the owner quotes, until either chooses otherwise.
    CREATE TRIGGER settingsOfNewStaff AFTER INSERT ON staff BEGIN
      INSERT INTO userConfig VALUES (new.id, 'businessConfig', '${NEW_SETTINGS}');
    END;`,
  endpoints: [
    endpoint('/admin/pubuser/myInfoJson.ac', ({ db, user }) => {
      const own = staffById(db, user.id)
      const { userName, cellphone, email, remark, lastLoginTime } = own
      return ok({ userName, realName: own.name, cellphone, email, remark, lastLoginTime })
    }),

    endpoint('/admin/pubuser/updateMyInfo.ac', (call) => {
      const { db, input, user } = call
      refuseVisitor(call)
      // The mobile number is not passed on, so one sent here has no effect. A missing name is
      // refused while this object is being built, before anything is written.
      changeStaff(db, user.id, {
        userName: input.text('userName'),
        name: input.text('realName') || refuse('请输入姓名'),
        email: input.text('email'),
        remark: input.text('remark'),
      })
      return ok()
    }),

    endpoint('/admin/pubuser/updateMyPassword.ac', (call) => {
      const { db, input, user } = call
      refuseVisitor(call)
      const { passwordHash } = staffById(db, user.id)
      // The current password must match the stored hash before the new one is looked at.
      if (!isPassword(input.text('oldPassword'), passwordHash)) refuse('当前密码不正确')
      const password = input.text('password') || refuse('请输入新密码')
      changeStaff(db, user.id, { passwordHash: hashPassword(password) })
      return ok()
    }),

    endpoint('/admin/pubuser/getPushConfig.ac', ({ db, user }) => {
      const sql = 'SELECT 1 FROM mutedPushes WHERE userId = ? AND name = ?'
      // A row stands for a muted push, so no row means on. With only storeOutPush muted, the reply
      // has false for it and true for the other two.
      return ok(Object.fromEntries(PUSHES.map((name) => [name, !db.get(sql, user.id, name)])))
    }),

    endpoint('/admin/pubuser/savePushConfig.ac', 'userConfigEdit', ({ db, input, user }) => {
      // Names that were not sent keep their state.
      for (const name of PUSHES.filter((sent) => input.text(sent))) {
        // Deleting first lets the same choice be saved twice; a second insert alone would break
        // the primary key.
        db.run('DELETE FROM mutedPushes WHERE userId = ? AND name = ?', user.id, name)
        if (!input.flag(name)) db.insert('mutedPushes', { userId: user.id, name })
      }
      return ok()
    }),
  ],
}

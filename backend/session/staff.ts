/*
 * Defines the staff table and the ways to find, change and present a member. Rows are used as
 * SQLite returns them, with flags as numbers, and toCompanyUser turns them into the field names
 * and booleans that the app expects. changeStaff is where names are checked and the lock version
 * is raised, so an update that goes round it skips both.
 */
import type { Scope } from '../frame/area'
import type { Database } from '../frame/database'
import { refuse } from '../frame/replies'

export const staffSchema = `
  CREATE TABLE staff (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    userName TEXT UNIQUE,
    name TEXT NOT NULL,
    cellphone TEXT NOT NULL DEFAULT '',
    email TEXT NOT NULL DEFAULT '',
    remark TEXT NOT NULL DEFAULT '',
    contactImg TEXT NOT NULL DEFAULT '',
    passwordHash TEXT,
    registrantFlag INTEGER NOT NULL DEFAULT 0,
    isEnabled INTEGER NOT NULL DEFAULT 1,
    isSubAccount INTEGER NOT NULL DEFAULT 1,
    homeStoreId INTEGER,
    viewOtherComStore INTEGER NOT NULL DEFAULT 1,
    editOtherComStore INTEGER NOT NULL DEFAULT 1,
    viewOtherStorehouse INTEGER NOT NULL DEFAULT 1,
    mobileHomeCfg TEXT,
    lockVersion INTEGER NOT NULL DEFAULT 0,
    createTime INTEGER NOT NULL DEFAULT 0,
    lastLoginTime INTEGER
  );
`

export interface StaffRow {
  id: number
  /** The account name. Basic staff may have none. */
  userName: string | null
  name: string
  cellphone: string
  email: string
  remark: string
  contactImg: string
  /**
   * Null for a member who was given no password.
   */
  passwordHash: string | null
  /**
   * SQLite has no boolean type, so this and the other flags are 0 or 1.
   */
  registrantFlag: number
  isEnabled: number
  /** Basic staff can be named in documents, but cannot sign in. */
  isSubAccount: number
  homeStoreId: number | null
  viewOtherComStore: number
  editOtherComStore: number
  viewOtherStorehouse: number
  mobileHomeCfg: string | null
  lockVersion: number
  createTime: number
  /**
   * Null until the first sign-in, which is how admit recognises one.
   */
  lastLoginTime: number | null
}

/**
 * refuse ends the call, so callers get a row and need not test for undefined.
 */
export const staffById = (db: Database, id: number) =>
  db.get<StaffRow>('SELECT * FROM staff WHERE id = ?', id) ?? refuse('该员工已被删除')

/**
 * Turns the flags into a store id or undefined, where undefined sets no limit. With homeStoreId 1,
 * viewOtherComStore 0 and editOtherComStore 1, view is 1 and edit is undefined.
 */
export function scopeOf(staff: StaffRow): Scope {
  const onlyHome = (mayLeave: number) => (mayLeave ? undefined : (staff.homeStoreId ?? undefined))
  return {
    view: onlyHome(staff.viewOtherComStore),
    edit: onlyHome(staff.editOtherComStore),
    stock: onlyHome(staff.viewOtherStorehouse),
  }
}

/** One signs in with the account name or the mobile number. */
export const findStaff = (db: Database, signInName: string) =>
  db.get<StaffRow>(
    `SELECT * FROM staff WHERE userName = :signInName OR cellphone = nullif(:signInName, '')`,
    { signInName },
  )

/** Every change gives a new lock version. Both names of signing in stay unambiguous. */
export function changeStaff(db: Database, id: number, changes: Partial<StaffRow>): StaffRow {
  const { userName, cellphone } = changes
  // findStaff matches both columns, so a new account name is also compared with mobile numbers,
  // and a new number with account names. If nobody is found, or only the member herself, the ids
  // are equal and the name counts as free.
  const isTaken = (signInName: string) => (findStaff(db, signInName)?.id ?? id) !== id
  // Null and undefined skip the pattern, so a change may clear the name or leave it alone. An
  // empty string fails it and is refused.
  if (userName != null && !/^[a-z\d]{1,20}$/i.test(userName))
    refuse('帐号只能是数字或字母，最多20位')
  if (userName && isTaken(userName)) refuse('该帐号已被使用')
  if (cellphone && isTaken(cellphone)) refuse('该手机号已被使用')
  // The version comes after the spread, so one passed in changes is overridden by the stored one
  // plus one, for example 3 to 4. staffById refuses here if the member is gone.
  db.update('staff', id, { ...changes, lockVersion: staffById(db, id).lockVersion + 1 })
  return staffById(db, id)
}

/** A member as the cloud sends her. `status` 1 is basic staff. */
export function toCompanyUser(staff: StaffRow) {
  const { id, userName, cellphone, email, remark, contactImg, lastLoginTime } = staff
  return {
    id,
    userName,
    cellphone,
    email,
    remark,
    contactImg,
    lastLoginTime,
    realName: staff.name,
    status: staff.isSubAccount ? 2 : 1,
    settingT: staff.isEnabled === 1,
    registrantFlag: staff.registrantFlag === 1,
    optimisticLockVersion: staff.lockVersion,
  }
}

/**
 * Several members can carry the flag, as in the demonstration shop; the lowest id wins.
 */
export const registrantOf = (db: Database) =>
  db.get<StaffRow>('SELECT * FROM staff WHERE registrantFlag ORDER BY id') ?? refuse('公司不存在')

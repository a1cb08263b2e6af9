/** The signed-in user's own record. */
export interface OwnAccount {
  userName: string
  realName: string
  cellphone: string
  email?: string
  remark?: string
  lastLoginTime?: number | null
}

/**
 * What a save sends: `cellphone` and `lastLoginTime` are not part of it.
 */
export type AccountChanges = Pick<OwnAccount, 'userName' | 'realName' | 'email' | 'remark'>

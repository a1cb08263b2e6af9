/** The signed-in user's own record. */
export interface OwnAccount {
  userName: string
  realName: string
  cellphone: string
  email?: string
  remark?: string
  lastLoginTime?: number | null
  /** Her own QR code, which the staff editor sets. */
  contactImg?: string | null
}

export type AccountChanges = Pick<OwnAccount, 'userName' | 'realName' | 'email' | 'remark'>

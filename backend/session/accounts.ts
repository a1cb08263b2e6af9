/** The staff of the trial shop, and the owners of the retail shop and the warehouse shop. */
export const ACCOUNTS = {
  owner: { id: 1, userName: '13800000001', password: 'corvio123', name: '陈国华' },
  salesperson: { id: 2, userName: '13800000002', password: 'corvio123', name: '林小梅' },
  keeper: { id: 3, userName: '13800000005', password: 'corvio123', name: '赵大勇' },
  retailer: { id: 1, userName: '13800000003', password: 'corvio123', name: '周晓芸' },
  dispatcher: { id: 1, userName: '13800000006', password: 'corvio123', name: '吴振兴' },
} as const

export type AccountName = keyof typeof ACCOUNTS

/** Everybody who tries the demonstration shop is this member of its staff. She has no password. */
export const VISITOR = { id: 900, userName: 'experience', name: '体验用户' } as const

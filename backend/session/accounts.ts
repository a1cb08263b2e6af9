/** The staff of the trial shop. */
export const ACCOUNTS = {
  owner: { id: 1, userName: '13800000001', password: 'corvio123', name: '陈国华' },
  salesperson: { id: 2, userName: '13800000002', password: 'corvio123', name: '林小梅' },
} as const

export type AccountName = keyof typeof ACCOUNTS

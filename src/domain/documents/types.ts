export const ORDER_STATE = { draft: 1, sold: 2, revoked: 9 } as const

export type OrderState = (typeof ORDER_STATE)[keyof typeof ORDER_STATE]

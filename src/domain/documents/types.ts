export const ORDER_STATE = { draft: 1, sold: 2, revoked: 9 } as const

export type OrderState = (typeof ORDER_STATE)[keyof typeof ORDER_STATE]

/** The most characters that a document's remark holds. */
export const REMARK_LENGTH = 120

/** A note that a colleague left on an order. */
export interface Postil {
  id?: number
  content: string
  handlerId?: number
  handlerName: string
  createTime?: number
}

export interface OperationRecord {
  id?: number
  orderSn?: string
  /** What was done. */
  operateText?: string
  /** Who did it. */
  operateName?: string
  operateTime?: number
}

/** The values of a list's `state` beside the states themselves. */
export const LIST_STATE = { all: 0, notRevoked: 12 } as const

export type YesOrNo = 0 | 1

/** A new draft, a draft saved again, or a document that is completed. */
export type SaveType = 'insert' | 'update' | 'confirm'

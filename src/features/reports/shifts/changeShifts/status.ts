/*
 * Defines the states of a shift and the texts that depend on them. The same two questions, whether
 * it is a hand-over and whether goods are live, steer both the wording here and the requests of
 * the controller.
 */
import { roundHalfUp } from '@/foundation/core/numbers/exact'
import type { ShiftGoods, ShiftTotals } from '../types'

/** Where a shift stands. Only `taking` and `handing` show what lies in the warehouse now. */
export const SHIFT_STATUS = { none: -1, taking: 1, taken: 2, handing: 3, handed: 4 } as const

export type ShiftStatus = (typeof SHIFT_STATUS)[keyof typeof SHIFT_STATUS]

const NAMES: Record<ShiftStatus, string> = {
  [SHIFT_STATUS.none]: '待接班',
  [SHIFT_STATUS.taking]: '接班中',
  [SHIFT_STATUS.taken]: '已接班',
  [SHIFT_STATUS.handing]: '交班中',
  [SHIFT_STATUS.handed]: '已交班',
}

export const getStatusName = (status: ShiftStatus) => NAMES[status]

/**
 * Relies on the order of the numbers: `handing` (3) and `handed` (4) pass, while -1, 1 and 2 do
 * not. A new status has to be numbered with this in mind.
 */
export const isHandOver = (status: ShiftStatus) => status >= SHIFT_STATUS.handing

export const isLive = (status: ShiftStatus) =>
  status === SHIFT_STATUS.taking || status === SHIFT_STATUS.handing

/**
 * Only a missing quantity becomes a dash; 0 is still shown as a number.
 */
export const twoPlaces = (quantity?: number) =>
  quantity === undefined ? '—' : roundHalfUp(quantity, 2)

/** A hand-over also tells what was sold: "8/2". */
const quantityText = (status: ShiftStatus, left?: number, sold?: number) =>
  isHandOver(status) ? `${twoPlaces(left)}/${twoPlaces(sold)}` : String(twoPlaces(left))

export const numberTitle = (status: ShiftStatus) => (isHandOver(status) ? '剩余/销售' : '数量')

export const rowNumber = (
  status: ShiftStatus,
  row: Pick<ShiftGoods, 'currentNumber' | 'saleNumber'>,
) => quantityText(status, row.currentNumber, row.saleNumber)

export const totalNumber = (status: ShiftStatus, { number, saleNumber }: ShiftTotals) =>
  quantityText(status, number, saleNumber)

import type { DocumentStatus } from '@/domain/documents/rules/savedDocuments'
import { ORDER_STATE } from '@/domain/documents/types'
import { type PurchaseLine, type PurchaseOrder, STORE_STATUS } from '../types'

export const NO_SUPPLIER = '未选供应商'

/** A line of which no price was told shows none, on the screen and on paper. */
export const asTold = ({ price, discount, truePrice, trueAmount, ...line }: PurchaseLine) => ({
  ...line,
  ...(!line.isUnpriced && { price, discount, truePrice, trueAmount }),
})

/** A purchase's goods wait to come in, a return's to leave. */
export function waitingStatus(
  { isReturn }: { isReturn: boolean },
  { state, storeStatus }: Pick<PurchaseOrder, 'state' | 'storeStatus'>,
): DocumentStatus | undefined {
  if (state !== ORDER_STATE.sold || !storeStatus) return undefined
  const extent = storeStatus === STORE_STATUS.partly ? '部分' : '待'
  return { text: extent + (isReturn ? '出库' : '入库'), tone: 'warning' }
}

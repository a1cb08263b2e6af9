import { confirmRevoke } from '@/domain/documents/detail/useRevoke'
import { unlessFailed } from '@/foundation/core/http'
import { withSpinner } from '@/foundation/platform'
import { getReturnsSince, getWayBack } from '../returnsSince'
import type { PurchaseDetail } from '../types'

/** What has gone back to the supplier already would leave the stock a second time. */
export async function askOfReturned(purchase: PurchaseDetail): Promise<object | undefined> {
  const wayBack = getReturnsSince(purchase.order).then((rows) => getWayBack(purchase, rows))
  const goods = await withSpinner(unlessFailed(wayBack))
  const question =
    '这张采购单的商品此后可能已退给供应商。如已退货，撤销会重复扣减库存和账款，是否继续？'
  const mayCountTwice = goods?.some(({ wentBack }) => wentBack > 0)
  return !mayCountTwice || (await confirmRevoke(question)) ? {} : undefined
}

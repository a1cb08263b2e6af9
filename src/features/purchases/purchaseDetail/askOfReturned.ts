import { confirmRevoke } from '@/domain/documents/detail/useRevoke'
import { unlessFailed } from '@/foundation/core/http'
import { withSpinner } from '@/foundation/platform'
import type { PurchaseKind } from '../kinds'
import { getWayBack } from '../returnsSince'

/** What has gone back to the supplier already would leave the stock a second time. */
export async function askOfReturned(
  kind: PurchaseKind,
  purchaseSn: string,
): Promise<object | undefined> {
  if (kind.isReturn) return {}
  const goods = await withSpinner(unlessFailed(getWayBack(purchaseSn)))
  const question =
    '这张采购单的商品此后可能已退给供应商。如已退货，撤销会重复扣减库存和账款，是否继续？'
  const mayCountTwice = goods?.some(({ wentBack }) => wentBack > 0)
  return !mayCountTwice || (await confirmRevoke(question)) ? {} : undefined
}

/*
 * Compares the lines about to be saved with those of the stored order, and refuses at the first
 * stored line that was dropped or cut in a way its state forbids.
 */
import { STATE, type StoredDocument } from '../../books/types'
import type { CheckedLine } from '../../documents/orderLines'
import type { User } from '../../frame/area'
import { refuse } from '../../frame/replies'

/** What may not be taken out of a saved order: stored-out goods, and draft lines without the right. */
export function checkLinesKept(stored: StoredDocument, lines: CheckedLine[], user: User): void {
  const keepsDraftLines =
    stored.state === STATE.draft && !user.can('wholesaleOrdersDeleteDraftGoods')
  for (const { id, goodsId, unitId, outNumber, batchId } of stored.lines) {
    if (
      keepsDraftLines &&
      !lines.some((line) => line.goodsId === goodsId && line.unitId === unitId)
    ) {
      refuse('无操作权限，请联系管理员授权‘销售-销售单-删除草稿单商品’')
    }
    if (outNumber === 0) continue
    // Found by id, so the same goods entered anew do not count as the stored line.
    const line = lines.find((other) => other.id === id) ?? refuse('该商品已出库，不允许删除')
    if (line.quantity < outNumber) refuse('该商品已出库，修改后的数量不能小于已出库数量')
    if (line.batchId !== batchId) refuse('该商品已出库，不允许修改批次')
  }
}

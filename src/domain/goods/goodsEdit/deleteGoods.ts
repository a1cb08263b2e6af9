/*
 * Deletes a goods item after a confirmation and turns the back end's answer into an outcome for
 * the caller. A refusal is sorted by its cause: a running flash sale, goods that no longer exist,
 * or anything else, which leads to the offer to disable the goods. No outcome means that the
 * caller has nothing to mark and stays on the screen.
 */
import type { SaveTicket } from '@/foundation/core/http'
import { showAlert, showChoice, showConfirm, toastShow, withSpinner } from '@/foundation/platform'
import { openHelpDocument } from '@/foundation/services/links/links'
import { deleteSpu, disableSku, disableSkus } from '../api/goods'
import { type GoodsDraft, skusOf } from '../rules/draft/goodsDraft'
import { type GoodsChange, markGoodsStale } from '../staleMarks'

const IN_FLASH_SALE = 100

async function offerToDisable(stored: GoodsDraft): Promise<boolean> {
  const question = '已开单的商品无法删除，是否停用此商品?'
  const choice = await showChoice(question, ['了解更多', '取消', '停用'], { main: 3 })
  if (choice === 1) await openHelpDocument('HELP_DELETE')
  // Choices count from 1 in button order, so help (1) and cancel (2) both end here without
  // disabling.
  if (choice !== 3) return false
  const skus = skusOf(stored).map(({ id = 0, goodsSn }) => ({ id, goodsSn }))
  await withSpinner(stored.multSpecIsOpen ? disableSkus(skus) : disableSku(skus[0]?.id ?? 0))
  toastShow('停用成功')
  return true
}

/** Deletes a goods item, or offers to stop one that is in use. Answers what became of it. */
export async function deleteGood(
  stored: GoodsDraft | undefined,
  ticket: SaveTicket,
): Promise<GoodsChange | void> {
  const options = { buttons: ['取消', '确认'], danger: true } as const
  if (!(await showConfirm('您确认要删除该商品?', options))) return
  const spuId = stored?.spuId
  if (!spuId) return toastShow('此商品不存在！')
  const { statusCode, object, content } = await withSpinner(deleteSpu(spuId, ticket))
  if (statusCode === 1) return { spuId, change: 'deleted' }
  if (object === IN_FLASH_SALE) {
    return showAlert('无法删除正在参与秒杀活动的商品，请先在App端删除活动或停止活动')
  }
  if (content?.includes('商品不存在')) {
    // Marked here because this path returns no outcome, and the caller marks only what it is
    // given.
    markGoodsStale({ spuId, change: 'deleted' })
    return toastShow(content)
  }
  if (await offerToDisable(stored)) return { spuId, change: 'updated' }
}

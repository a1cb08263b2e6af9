/*
 * Builds the menu entries that publish, refresh or close albums and put goods on or off sale in
 * the micro-shop. Each entry passes the size limit in upTo, then a confirmation, then its request.
 * Except for publishing, which reports through publishGoods, the replies end in `tell`, which
 * shows the outcome and calls onDone on success.
 */
import type { Ref } from 'vue'
import type { Envelope } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { showAlert, useSave, withSpinner } from '@/foundation/platform'
import type { MenuItem } from '@/foundation/widgets'
import {
  batchDisableShopPost,
  batchRefreshPost,
  commodityPutOffSale,
  commodityPutOnSale,
  refusalOf,
} from '../publishing/api'
import { confirmWithAlbumHelp, PUBLISH_QUESTION, publishGoods } from '../publishing/publish'
import { refreshedText, takenOffText } from '../rules/draft/publishing'
import type { BatchGoods } from '../types/list'

const MAX_PUBLISHED = 200
const MAX_CHANGED = 100

/** The album's and the micro-shop's entries of the batch menu. */
export function useBulkPublishing(
  selected: Readonly<Ref<BatchGoods[]>>,
  onDone: () => unknown,
): MenuItem[] {
  // One save guard is shared by all entries of this menu.
  const { run } = useSave()
  const ids = () => selected.value.map(({ id }) => id)

  // Returns the handler for a menu entry, so the goods are counted at the tap and not when the
  // menu is built. The limit is inclusive: with 100, a selection of 100 goes ahead and 101 only
  // brings the alert.
  const upTo = (limit: number, action: (count: number) => Promise<unknown>) => () =>
    run(() =>
      selected.value.length > limit
        ? showAlert(`操作商品数过多,请分批操作,每次最多操作${limit}个商品`)
        : action(selected.value.length),
    )

  async function tell(reply: Sent<Envelope<unknown>>, success: string, failed: string) {
    const refusal = refusalOf(reply, failed)
    // onDone comes before the alert is awaited, so the caller is up to date while the message
    // still stands. After a refusal it is not called.
    if (!refusal) onDone()
    await showAlert(refusal ?? success)
  }

  async function publish() {
    if (!(await confirmWithAlbumHelp(PUBLISH_QUESTION))) return
    await publishGoods(selected.value, { onPublished: onDone })
  }

  async function refresh(count: number) {
    if (!(await confirmWithAlbumHelp(`用商品现在的图片更新所选${count}个商品的相册？`))) return
    const reply = await withSpinner(batchRefreshPost(selected.value))
    const success = refreshedText(reply.object?.nofindGoodsSn ?? [])
    // A reply without an object is passed on with statusCode 0, so that it is not judged by the
    // status it came with.
    await tell(reply.object ? reply : { ...reply, statusCode: 0 }, success, '批量更新相册失败')
  }

  async function close(count: number) {
    if (!(await confirmWithAlbumHelp(`关闭后客户看不到所选${count}个商品的相册，确认关闭？`)))
      return
    const reply = await withSpinner(batchDisableShopPost(selected.value))
    await tell(reply, '批量关闭相册成功', '批量关闭相册失败')
  }

  const confirmInShop = (verb: string, count: number) =>
    confirmWithAlbumHelp(`确定在微商城${verb}所选的${count}个商品？`, verb)

  async function putOnSale(count: number) {
    if (!(await confirmInShop('上架', count))) return
    const reply = await withSpinner(commodityPutOnSale(ids()))
    // A text from the server takes precedence over the standard success message.
    await tell(reply, reply.content || '批量上架微商城成功', '批量上架失败')
  }

  async function putOffSale(count: number) {
    if (!(await confirmInShop('下架', count))) return
    const reply = await withSpinner(commodityPutOffSale(ids()))
    await tell(reply, takenOffText(reply.object?.flashSaleGoodsSnList ?? []), '批量下架失败')
  }

  return [
    { text: '发布相册', run: upTo(MAX_PUBLISHED, publish) },
    { text: '更新相册', run: upTo(MAX_CHANGED, refresh) },
    { text: '关闭相册', run: upTo(MAX_CHANGED, close) },
    { text: '上架微商城', right: 'commodityManEdit', run: upTo(MAX_CHANGED, putOnSale) },
    { text: '下架微商城', right: 'commodityManEdit', run: upTo(MAX_CHANGED, putOffSale) },
  ]
}

/*
 * Drives the page of one SKU: what it shows, and what can be done from it. Everything that changes
 * the shown SKU, be it a scan, another spec, a new copy or a stale mark, goes through show, which
 * swaps the request behind detail and reloads it. Coming from a document editor changes the rules:
 * editing replaces the page, and selling, buying and promoting are withheld.
 */
import { useScanner } from '@/foundation/services'
import { getUserAccResource } from '@/foundation/core/appContext'
import { AuthorityConstant } from '@/foundation/core/constants/authority'
import { industryRouter } from '@/foundation/session/industry/industryConfig'
import { aForAccResource } from '@/foundation/session/functionTaps'
import {
  checkRight,
  defineWindow,
  go,
  mayOpen,
  useLoad,
  useScreen,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { getStorehouses } from '@/domain/company/api'
import { viewSerialNos } from '../pickers/stock'
import type { NewGoods } from '../additions'
import type { GoodsVO } from '../types'
import { findScannedGoods } from './findScannedGoods'
import { type GoodsDetail, loadGoodsDetail, reloadGoodsDetail } from './loadGoodsDetail'

/** Who comes from one of these returns there straight from the goods editor. */
const DOCUMENT_EDITORS = ['PURCHASE_EDIT', 'SALE_EDIT', 'SALE_RETURN_EDIT', 'AI_IMPORT']

const openStockCount = defineWindow(() => import('./StockCountWindow.vue'))

export function useGoodsDetail() {
  const screen = useScreen<'eventmenu.goodScanMain'>()
  const isFromDocument = DOCUMENT_EDITORS.includes(screen.params.formPage ?? '')

  // Replaced by show, so a later plain reload repeats what was asked last and not the code the
  // page was opened with.
  let request = () => loadGoodsDetail(screen.params.code)
  // The wrapping arrow matters: passing request itself would tie detail to the first loader for
  // good.
  const detail = useLoad(() => request())

  function show(next: () => Promise<GoodsDetail>) {
    request = next
    return detail.reload()
  }

  screen.onStale(['goods', 'stock'], (marks) => {
    const shown = detail.data.value
    // Nothing has been loaded yet, so there is no spuId to compare and the last request is simply
    // tried again.
    if (!shown) return detail.reload()
    const isDeleted = marks.some(
      (mark) => mark?.change === 'deleted' && mark.spuId === shown.goods.spuId,
    )
    // A deleted goods item leaves nothing to show. Otherwise reloadGoodsDetail is used, since the
    // edit may have removed just this SKU.
    return isDeleted ? screen.back() : show(() => reloadGoodsDetail(shown))
  })

  const { scanWithCamera } = useScanner(async (code) => {
    const found = await findScannedGoods(code)
    if (found) await withSpinner(show(() => loadGoodsDetail(found.goodId)))
  })

  // The specs already on the page are handed on, which spares reading them again for a sibling
  // SKU.
  const changeProperty = (code: number) =>
    withSpinner(show(() => loadGoodsDetail(code, detail.data.value?.specs)))

  const showNew = ({ id }: NewGoods) => show(() => loadGoodsDetail(id))

  async function edit({ id, spuId }: GoodsVO) {
    if (!checkRight(AuthorityConstant.GOODMAN)) return
    if (isFromDocument) await screen.replace('eventmenu.goodEdit', { id, spuId })
    // What she makes there, as a copy, is what she comes back to.
    else await go('eventmenu.goodEdit', { id, spuId, onSaved: showNew })
  }

  async function countStock(goods: GoodsVO) {
    if (!checkRight('storeOrderEdit')) return
    // The warehouses are fetched before the window opens, because the count form picks its first
    // warehouse from them at once.
    await openStockCount({ goods, storehouses: await whileHere(getStorehouses()) })
  }

  async function showSerialNos({ goodsSn }: GoodsVO) {
    await viewSerialNos(goodsSn)
  }

  return {
    detail,
    /** A stopped SKU cannot be sold, and an order that lies below this page is still open. */
    maySell: (goods: GoodsVO) =>
      !isFromDocument && goods.isOnSale !== 0 && getUserAccResource('wholesaleOrderEdit'),
    sell: ({ id }: GoodsVO) =>
      aForAccResource('wholesaleOrderEdit', industryRouter.saleEdit, { goodsId: id }),
    // Only an explicit 0 counts as stopped. Goods whose isOnSale is missing can still be bought,
    // and the same holds for maySell.
    mayBuy: (goods: GoodsVO) =>
      !isFromDocument && goods.isOnSale !== 0 && mayOpen('eventmenu.purchaseEdit'),
    buy: ({ id }: GoodsVO) => go('eventmenu.purchaseEdit', { goodsId: id }),
    /** The ways to promote it, none of which may bury an order that is still open. */
    promotions: ({ id: goodsId, spuId }: GoodsVO) => [
      !isFromDocument &&
        getUserAccResource('marketingManagementView') && {
          label: '限时秒杀',
          text: '去看活动',
          onTap: () => go('eventmenu.flashSale', { goodsId, timeStamp: Date.now() }),
        },
      !isFromDocument &&
        getUserAccResource('viewPromotionActivity') &&
        getUserAccResource('marketingManagementEdit') && {
          label: '限时折扣',
          text: '给它打折',
          // The discount gets the spuId of the whole goods item, while the flash sale above gets
          // the id of this one SKU.
          onTap: () => go('eventmenu.promotionEdit', { scanGoods: { spuId } }),
        },
    ],
    scanWithCamera,
    changeProperty,
    edit,
    countStock,
    showSerialNos,
  }
}

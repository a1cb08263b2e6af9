/*
 * Collects the stock with which unsaved goods begin. For goods without specs the counts live here,
 * and an effect turns them into the draft's stock list; with specs the window works on the draft's
 * SKUs directly. The summaries add up whatever the draft holds, so they serve both cases.
 */
import { reactive, watchEffect } from 'vue'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { defineWindow, checkRight, whileHere } from '@/foundation/platform'
import { useSummary } from '@/foundation/services'
import { getStorehouses } from '@/domain/company/api'
import { skusOf } from '../../rules/draft/goodsDraft'
import {
  type OpeningCounts,
  toOpeningStock,
  totalOf,
  type UnitCount,
} from '../../rules/stock/openingStock'
import type { GoodsEditor } from '../editor'

const countGoods = defineWindow(() => import('./OpeningWindow.vue'))
const countSkus = defineWindow(() => import('./SkuOpeningWindow.vue'))

/** The stock with which SKUs begin that are not stored yet. It goes with the save. */
export function useOpeningStock(editor: GoodsEditor) {
  const counts = reactive<OpeningCounts>({})
  // Created once and handed to every opening of the window, so what it holds lasts as long as the
  // editor's page.
  const forAll = { counts: new Array<UnitCount>() }

  // What is kept is the count in each unit, so a changed rate changes the total.
  watchEffect(() => {
    // Read inside the effect, so a draft that is replaced as a whole receives the counts as well.
    const { single, unitList } = editor.draft
    single.goodsStoredList = toOpeningStock(counts, unitList, ServerConfig.quantityPrecision)
  })

  async function countOpeningStock(): Promise<void> {
    const { draft } = editor
    const storehouses = await whileHere(getStorehouses())
    if (draft.multSpecIsOpen) await countSkus({ draft, storehouses })
    else await countGoods({ storehouses, units: draft.unitList, counts, forAll })
  }

  // Without the right, the toast is shown and neither the warehouses are read nor a window opened.
  const editOpeningStock = () =>
    checkRight('goodsStoredInit', { toast: '没有商品初始库存设置权限，请联系管理员授权。' }) &&
    countOpeningStock()

  return {
    editOpeningStock,
    hasNewSkus: useSummary(() => skusOf(editor.draft).some((sku) => !sku.id)),
    initStoreNum: useSummary(() =>
      totalOf(skusOf(editor.draft).flatMap((sku) => sku.goodsStoredList)),
    ),
  }
}

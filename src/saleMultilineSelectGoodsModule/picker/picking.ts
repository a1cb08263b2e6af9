/*
 * Provides display texts for a goods list and opens the editing windows behind its rows, for a
 * single SKU or for a whole SPU. Both openers ask the store about its limit first, and a refusal
 * ends them before anything is logged or opened.
 */
import { AppContext } from '@/core/appContext'
import type { OrderGoods } from '../orderGoods'
import { openLineWindow, openSpecWindow } from '../pickers/lineWindows'
import { SALE_SHOW_STORE_TYPE, type StoreShowType } from '../preferences'
import { isTaken } from '../refusals'
import type { FoundGoods } from '../searchTypes'

export const stockLabel = (type: StoreShowType) =>
  type === SALE_SHOW_STORE_TYPE.availableNumber ? '可用' : '库存'

/** Some trades do without goods numbers. */
export const shownGoodsSn = (goodsSn = '') => (AppContext.industryConfig.showGoodsSn ? goodsSn : '')

export async function openSku({ store, context }: OrderGoods, goodsSn: string): Promise<void> {
  if (!isTaken(store.getOverLimitNumTip(goodsSn))) return
  context().logStep?.('单品列表-点击打开-修改单个商品信息', { goodsSn })
  await openLineWindow({ store, context: context(), goodsSn })
}

export async function openSpu({ store, context }: OrderGoods, { spuId, goodsSn }: FoundGoods) {
  // Goods already in the document skip the limit check, so they stay editable when it is full.
  if (store.quantityOfSpu(spuId) === 0 && !isTaken(store.getOverLimitNumTip())) return
  context().logStep?.('点击获取商品多规格信息，并且打开商品详情选择Modal', { goodsSn })
  await openSpecWindow({ store, context: context(), spuId })
}

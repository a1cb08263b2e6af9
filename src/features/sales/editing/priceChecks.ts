/*
 * Builds two price checks that run against the document's store when a sale is submitted. Each one
 * lets a draft through and otherwise looks at the lines as they stand at that moment. A check that
 * finds nothing returns true, and one that does hands back the answer to a confirm dialog, so a
 * low price can be questioned without being forbidden.
 */
import { showConfirm } from '@/foundation/platform'
import { setting } from '@/domain/company/settings'
import { goOnButtons } from '@/domain/documents/editor/checks'
import type { Check, EditedDocument } from '@/domain/documents/editor/types'
import { isFreeGift } from '@/domain/lines/rules/lines'
import { isLessLimitPrice } from '@/domain/lines/rules/prices'
import { salePriceLimit } from '../linePolicy'
import { LIMIT_PRICE_FIELDS } from '../rules/pricing'

export const checkLowestPrice =
  (order: EditedDocument): Check =>
  async ({ isDraft }) => {
    const { store, kind, log } = order
    const tooCheap = store.lines.find(
      (line) => kind.takesStock(line) && isLessLimitPrice(line, store),
    )
    if (isDraft || !tooCheap) return true
    const salePriceLimitType = salePriceLimit().type
    const newPriceType = salePriceLimitType && LIMIT_PRICE_FIELDS[salePriceLimitType]
    log('出售最低限价', {
      salePriceLimitMode: setting('salesLimitPricingMode'),
      salePriceLimitType,
      goodsSn: tooCheap.goodsSn,
      newPriceType,
      limitPrice: store.pricing?.floorOf?.(tooCheap),
    })
    return showConfirm(`【${tooCheap.name}】的折后价低于最低限价，是否继续?`, {
      buttons: goOnButtons(order, isDraft),
    })
  }

export const checkSaleZeroPriceTip =
  ({ store }: EditedDocument): Check =>
  async ({ isDraft }) => {
    if (isDraft || !setting('salePriceZeroTip')) return true
    // An order without lines passes. A price of exactly 0 or below brings up the question, unless
    // the store's policy counts the line as a free gift.
    if (store.lines.every((line) => line.truePrice > 0 || isFreeGift(line, store.policy)))
      return true
    return showConfirm('存在折后价为0商品，已对价格标红，请核对价格', {
      buttons: ['核对', '直接提交'],
    })
  }

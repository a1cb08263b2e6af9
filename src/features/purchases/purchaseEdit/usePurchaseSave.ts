/*
 * Defines how a purchase or return is checked, sent and followed up when it is saved. The list of
 * checks is built once per order, while the request is put together at the moment of sending, from
 * the header, supplier, amounts, payments and lines. A return is also compared with its source
 * purchase as it is now and with the returns made since. After completion the goods' purchase
 * prices are handed on for syncing, and the next screen depends on the user's rights.
 */
import {
  checkBasics,
  checkGoodsBatch,
  checkGoodsSerialQuantity,
  checkGoodsStore,
  checkInputLimits,
  confirmCompareDatesByParts,
  passesWithout,
} from '@/domain/documents/editor/checks'
import { confirmSource } from '@/domain/documents/editor/confirmSource'
import type { Check, SavedDocument } from '@/domain/documents/editor/types'
import { useSaveFlow } from '@/domain/documents/editor/useSaveFlow'
import type { Unsaved } from '@/domain/documents/editor/useUnsaved'
import { mainUnitsBy } from '@/domain/documents/rules/stockCheck'
import { checkOtherCost } from '@/domain/documents/rules/totals'
import type { SaveType } from '@/domain/documents/types'
import type { OrderLine } from '@/domain/lines/rules/types'
import { markGoodsStale } from '@/domain/goods/staleMarks'
import { getUserAccResource } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { checkRight, showConfirm, useScreen, withSpinner } from '@/foundation/platform'
import { getPurchase } from '../api'
import { PURCHASE } from '../kinds'
import { getReturnsSince, wayBackOf } from '../returnsSince'
import { toSentLine } from '../rules/orderLines'
import { savePurchase } from '../saveApi'
import type { SavePurchaseRequest } from '../saveTypes'
import type { PurchaseDetail } from '../types'
import { moneyOfPurchase } from './moneyOfPurchase'
import { synGoodsPurchasePrice } from './priceSync'
import type { PurchaseParts } from './usePurchaseParts'

/**
 * Saving a draft and completing a purchase need different rights, so the check asks for the one
 * that fits.
 */
const checkPurchaseRight: Check = async ({ isDraft }) =>
  checkRight(isDraft ? 'purchaseOrderSaveDraft' : 'approvalConfirmPurchase')

/** A draft may come without the account item that its other cost was given. */
const checkAccountItem =
  ({ header }: PurchaseParts): Check =>
  () =>
    passesWithout(checkOtherCost(header.otherCost, header.otherAccountItem?.id))

/**
 * Who may not change prices buys at those of the goods' record, which the back end knows. So it does what a
 * saved draft's lines cost, and what was paid for goods that go back.
 */
const checkPrices =
  ({ store, kind }: PurchaseParts): Check =>
  ({ isDraft }) => {
    const mustTell = !isDraft && !kind.document.isReturn && store.policy.mayChangePrice
    const isBare = (line: OrderLine) => line.isUnpriced && !line.isDraftSave
    // Only the first line without a price is named, so the user is led through them one at a time.
    const bare = mustTell ? store.lines.find(isBare) : undefined
    return passesWithout(bare && `请输入【${bare.name}】的采购价`)
  }

/** The purchase may be paid or revoked by now, and the same goods may have gone back from another phone. */
function checkPurchase({ opening, header, store, paying, moneyNow }: PurchaseParts): Check {
  // The three cases differ: an empty string skips the whole check, a number has its purchase read
  // again, and undefined goes to confirmSource with nothing found.
  const { sourceSn } = header
  return async ({ isDraft }) => {
    if (isDraft || sourceSn === '') return true
    const found = sourceSn
      ? await withSpinner(unlessFailed(getPurchase(PURCHASE, sourceSn)))
      : undefined
    // Needs the purchase that was found, because its supplier, time and number narrow the search
    // for returns.
    const returns = found && (await withSpinner(unlessFailed(getReturnsSince(found.order))))
    const moneyBy = async (purchase: PurchaseDetail) =>
      moneyNow(await moneyOfPurchase(purchase, returns))
    if (!(await confirmSource({ opening, paying }, { name: '采购单', found, moneyBy })))
      return false
    // Without the list of returns the quantities cannot be compared, so the check ends with what
    // confirmSource has already settled.
    if (!returns) return true
    // Counted in main units by goods, so lines of the same goods in different units add up before
    // they are compared.
    const goesBack = mainUnitsBy(store.lines, (line) => line.goodsSn)
    const isOver = wayBackOf(found.orderGood, returns).some(
      ({ goodsSn, bought, wentBack }) =>
        wentBack > 0 && wentBack + (goesBack.get(goodsSn) ?? 0) > bought,
    )
    const question = '这张采购单的商品此后可能已退过，加上本次会超过采购数量。请确认没有重复退货。'
    return !isOver || showConfirm(question, { buttons: ['取消', '继续退货'] })
  }
}

/**
 * The checks are listed from cheap to costly: the supplier and the fields come first, and for a
 * return the reading of its source comes only after them.
 */
function checksBeforeSave(order: PurchaseParts): Check[] {
  const ofBoth = [
    () => passesWithout(!order.party.supplier.value && '请选择供应商！'),
    checkBasics(order),
    checkAccountItem(order),
    checkInputLimits(order),
    checkPrices(order),
    confirmCompareDatesByParts(order),
    checkGoodsBatch(order),
    checkGoodsSerialQuantity(order),
  ]
  // A purchase puts its right check in front. A return has none in this list, but gets the source
  // and stock checks instead.
  return order.kind.document.isReturn
    ? [...ofBoth, checkPurchase(order), checkGoodsStore(order)]
    : [checkPurchaseRight, ...ofBoth]
}

/** Without one, whoever completes a draft pays as usual: so where its buyer is not told what it comes to. */
const paymentOf = ({ paying }: PurchaseParts) =>
  paying.arePaymentsTold() ? paying.payments.value[0] : undefined

/**
 * The document number and lock version come from the last save. Both are undefined for a new
 * order, and a later save sends them to name the document and the state it was edited from. An
 * empty source number or account id is left out.
 */
function toSaveRequest(order: PurchaseParts, saveType: SaveType): SavePurchaseRequest {
  const { depotId = 0, businessTime, remark, otherCost, otherAccountItem } = order.header
  const payment = paymentOf(order)
  return {
    saveType,
    order: {
      depotId,
      businessTime,
      remark,
      otherCost,
      purchaseSn: order.saved.value?.ordersSn,
      sourceSn: order.header.sourceSn || undefined,
      optimisticLockVersion: order.saved.value?.optimisticLockVersion,
      supplierId: order.party.supplier.value?.id ?? 0,
      otherAccountItemId: otherAccountItem?.id,
      wipeZero: order.amounts.wipeZero.value,
      alreadyPaid: payment?.amount,
      accountId: payment?.accountId || undefined,
    },
    orderGood: order.store.lines.map(toSentLine),
    goodsExtra: order.goodsExtra?.chosen,
  }
}

export function usePurchaseSave(order: PurchaseParts, unsaved: Unsaved) {
  const { replace, replaceByName } = useScreen()
  const { kind, goodsExtra } = order
  const { isReturn, rights, states } = kind.document

  // Who may not view the saved document is sent to an empty editor instead of a detail screen that
  // would refuse him. Both ways replace the current screen, so going back does not lead into the
  // finished order.
  async function showNext({ ordersSn: purchaseSn }: SavedDocument) {
    if (!getUserAccResource(rights.view)) return replaceByName(states.editor())
    return isReturn
      ? replace('eventmenu.purchaseReturnDetail', { purchaseSn })
      : replace('eventmenu.purchaseDetail', { purchaseSn, formPage: 'purchaseEdit' })
  }

  return useSaveFlow(order, unsaved, {
    kind,
    checks: checksBeforeSave(order),
    // Built inside send, so the request holds the order as it is after the checks, which may have
    // replaced the return's source.
    send: (saveType, ticket) => savePurchase(kind.document, toSaveRequest(order, saveType), ticket),
    take(_saved, { isDraft }) {
      // A draft moves no goods yet, so it neither changes the remembered switches nor marks the
      // goods as stale.
      if (isDraft || !goodsExtra) return
      goodsExtra.remember()
      markGoodsStale()
    },
    // Reads the supplier and the lines only when the save is complete.
    afterComplete: () =>
      synGoodsPurchasePrice(order.party.supplier.value?.id ?? 0, order.store.lines),
    doneText: () => (isReturn ? '退货成功！' : '采购成功！'),
    waitsForPictures: true,
    showNext,
  })
}

/*
 * Saves the order as a draft or a sale and brings the editor in line with the answer. An attempt
 * runs under one lock and first looks for an order booked by an earlier try, then makes the order
 * ready and checks it, and only then sends it. A draft answer is taken into the open editor, while
 * a sale closes the editor and moves on to another screen. The sold number is kept, so that later
 * attempts show the sale instead of sending it again.
 */
import { nextTick, ref } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { OrderType } from '@/foundation/core/constants/orderType'
import { SALE_ORDER_TYPE } from '@/foundation/core/constants/saleOrderType'
import { RequestError, type SaveTicket } from '@/foundation/core/http'
import {
  markStale,
  replace,
  showAlert,
  toastShow,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { autoPrint } from '@/domain/printing/BluetoothPrintService'
import { saveOrder, uploadOrderImages } from '../api'
import { rememberLastOrder, setLastClient } from '../lastOrder'
import { updateCombinedSn } from '../rules/payments'
import { saleSettings } from '../settings'
import { markBooksStale } from '@/domain/documents/staleMarks'
import type { SavedOrder } from '../types'
import { ORDER_STATE } from '@/domain/documents/types'
import type { BackupPlace } from './backup'
import { passesChecks } from './checksBeforeSave'
import type { OrderParts } from './useOrderParts'
import { toSaveRequest } from './saveRequest'
import { findBookedOrder } from './useOpening'
import type { UnsavedOrder } from './useUnsavedOrder'

export function useOrderSave(order: OrderParts, unsaved: UnsavedOrder, place: BackupPlace) {
  const screen = useScreen()
  const lock = useSave({ deviceKey: place.ticketKey })
  const { store, header, saved, delivery, client, lines, offers, amounts, paying, pictures } = order
  /** Which of the two buttons is at work. */
  const working = ref<'draft' | 'sale'>()
  let soldSn: string | undefined
  // True from the start for an order that was already saved. A failed upload leaves it false, so
  // the next draft save tries the pictures again.
  let arePicturesAttached = saved.value !== undefined

  async function uploadImages(orderId: number) {
    const imgIds = arePicturesAttached ? [] : pictures.value.map(({ imgId }) => imgId)
    try {
      if (imgIds.length > 0) await withSpinner(uploadOrderImages(orderId, imgIds))
      arePicturesAttached = true
    } catch {
      toastShow('上传图片失败！')
    }
  }

  function takeDraft(draft: SavedOrder) {
    saved.value = draft.order
    // Values from the answer win over those on the screen; fields that it lacks keep what was
    // entered.
    delivery.value = { ...delivery.value, ...draft.orderDelivery }
    if (saleSettings().autoRefreshesDate) header.businessTime = Date.now()
    paying.payments.value = updateCombinedSn(paying.payments.value, draft.saleCombinedPays)
    client.takeCreated(draft.order.clientId)
    store.markAsDraftLines()
    rememberLastOrder(draft)
    markStale('documents')
  }

  /** Printing may open the printer list, which has to lie over the detail. */
  async function showSale(ordersSn: string) {
    const hasLeft = getUserAccResource('wholesaleOrderView')
      ? await replace('eventmenu.saleDetail', {
          ordersSn,
          orderIndustryType: SALE_ORDER_TYPE.DEFAULT.id,
        })
      : await replace('eventmenu.saleEdit')
    await lines.lateCodes.report()
    // Automatic printing needs both a completed screen change and the print right.
    if (!hasLeft || !getUserAccResource('wholesaleOrderPrint')) return
    void autoPrint({ orderType: OrderType.saleOrder, sn: ordersSn })
  }

  // The answer may have come while the gesture lock covered the editor.
  screen.onReturn(() => soldSn && showSale(soldSn))

  async function finishSale(sale: SavedOrder) {
    const { id, ordersSn, clientId, clientName } = sale.order
    // Set before anything that can wait or fail, since from here on the finally block must not
    // reopen scanning and a new attempt must not send.
    soldSn = ordersSn
    lines.lateCodes.close()
    // Without this the leave guard would still see unsaved work when the screen is replaced.
    unsaved.close()
    rememberLastOrder(sale)
    setLastClient({ val: clientId, text: clientName })
    markBooksStale()
    toastShow(sale.warning ?? (order.sold ? '修改成功！' : '出售成功！'), { duration: 'short' })
    await uploadImages(id)
    // While another screen covers the editor nothing is replaced here; onReturn above shows the
    // sale later, using soldSn.
    if (screen.isShown.value) await showSale(ordersSn)
  }

  /** An attempt that lost its answer comes first: the checks would judge an order that is sold. */
  async function isSoldAlready(ticket: SaveTicket): Promise<boolean> {
    const booked = await withSpinner(findBookedOrder(ticket))
    if (!booked) return false
    if (booked.order.state === ORDER_STATE.draft) {
      // The earlier attempt got through as a draft, so its number and version are taken over and
      // the current save goes on from there.
      takeDraft(booked)
      unsaved.dataBackUp()
      return false
    }
    unsaved.close()
    await ticket.reportBookedEarlier()
    await finishSale(booked)
    return true
  }

  function isStillScanning(): boolean {
    if (lines.isScanning.value) toastShow('正在查找扫到的商品，请稍候再提交')
    return lines.isScanning.value
  }

  /** Nothing is sent at another amount than the one that the user saw when she tapped. */
  async function isReady(isSale: boolean): Promise<boolean> {
    if (isStillScanning()) return false
    // Read before the first wait, as the steps below can change it.
    const shownAmount = amounts.totalInvoiceAmount.value
    if (!(await client.takeTypedName())) return false
    await Promise.all([offers.recalculated(), lines.giveDefaultBatches()])
    // Lets watchers that depend on the new amount, such as the one resetting the payments, run
    // before the order is judged.
    await nextTick()
    const checked = unsaved.fingerprint.value
    // If 100 was shown at the tap and recalculated offers make it 95, the checks are skipped, the
    // user is alerted and nothing is sent; the next tap starts from 95.
    const isSameAmount = amounts.totalInvoiceAmount.value === shownAmount
    if (isSameAmount && !(await passesChecks(order, isSale))) return false
    // The checks can wait as well, so the content is compared again and a scan begun meanwhile
    // still holds the order back.
    if (isSameAmount && checked === unsaved.fingerprint.value) return !isStillScanning()
    await showAlert('单据金额有变化，请核对后再提交')
    return false
  }

  async function send(isSale: boolean, ticket: SaveTicket) {
    const request = toSaveRequest(order, isSale)
    const sent = unsaved.fingerprint.value
    order.log('保存单据', { saveType: request.saveType, ordersSn: request.order.ordersSn })
    // Backed up before the request, so the device has the order as sent if no answer arrives.
    unsaved.dataBackUp()
    if (isSale) lines.lateCodes.close()
    const answer = await withSpinner(saveOrder(request, ticket))
    // The state in the answer decides what follows, not the button that was tapped.
    if (answer.order.state !== ORDER_STATE.draft) return finishSale(answer)

    // Compared before takeDraft, which may itself alter the date and the payments and with them
    // the fingerprint. An edit made while the request ran keeps the order unsaved.
    const isUntouched = sent === unsaved.fingerprint.value
    takeDraft(answer)
    if (isUntouched) unsaved.markSaved()
    else unsaved.dataBackUp()
    toastShow('保存成功！', { duration: 'short' })
    return uploadImages(answer.order.id)
  }

  const multilineSaveOrder = (kind: 'draft' | 'sale') =>
    lock.run(async (ticket) => {
      working.value = kind
      try {
        if (soldSn) return await showSale(soldSn)
        if (await isSoldAlready(ticket)) return
        if (await isReady(kind === 'sale')) await send(kind === 'sale', ticket)
      } catch (error) {
        // A refusal is shown to the user here; other errors go on to the caller once the finally
        // block has run.
        if (!(error instanceof RequestError) || error.kind !== 'refused') throw error
        await showAlert(error.message)
      } finally {
        working.value = undefined
        // Sending a sale closed the late codes, so after a failure they are reopened and the codes
        // handed back are entered into the lines.
        if (!soldSn) lines.lateCodes.reopen().forEach(lines.takeCode)
      }
    })

  return {
    working,
    saveDraft: () => multilineSaveOrder('draft'),
    sell: () => multilineSaveOrder('sale'),
  }
}

export type OrderSave = ReturnType<typeof useOrderSave>

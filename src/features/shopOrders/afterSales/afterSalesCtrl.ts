/*
 * Drives the screen of one after-sales request: it loads the detail, offers the shop's decisions
 * and opens what is linked to the request. Decisions enter through act, which checks the right
 * first and then opens a window or starts a refund. A refund runs as one save: fetch a warning,
 * confirm, settle the salesperson where goods come back, then send. Details that the request
 * itself lacks, such as the buyer's phone, are fetched from the shop order when they are needed.
 */
import { computed } from 'vue'
import { openReceipt } from '@/features/clients/pickers/money'
import { getRecordsOfNumber } from '@/features/finance/flowApi'
import { copyReturnOrderAddress, getReturnAddress } from '@/features/shop/pickers/returnAddress'
import { AppContext } from '@/foundation/core/appContext'
import { sumBy, toNumber } from '@/foundation/core/numbers/exact'
import {
  checkRight,
  defineWindow,
  go,
  showChoice,
  showConfirm,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { copyText, viewPictures } from '@/foundation/services'
import { dial } from '@/foundation/services/links/phoneLinks'
import { chooseOption, type MenuItem, showActions, type WithGaps } from '@/foundation/widgets'
import { getShopOrder } from '../api'
import {
  approveRefund,
  getAfterSales,
  getSimpleAfterSalesListByOrdersSn,
  isStaffEnabled,
} from '../afterSalesApi'
import { type AfterSalesDetail, LINKED_DOCUMENT, type LinkedDocument } from '../afterSalesTypes'
import { getRefundWarning } from '../refundWarning'
import {
  type AfterSalesAction,
  afterSalesTypeText,
  returnOrderState,
  toShownLines,
} from '../rules/afterSales'
import { groupGoods } from '../rules/shopOrders'

/**
 * The import sits inside a function, so the window's code is fetched when that function is called
 * and not with this module.
 */
const openRefusal = defineWindow(() => import('./RefuseWindow.vue'))
const openAddressWindow = defineWindow(() => import('./AddressWindow.vue'))

/** A document that gave money or goods back. */
async function goBusinessSnOrderPage(
  { businessSn, kind }: LinkedDocument,
  clientId: number | null,
) {
  if (!businessSn) return
  if (kind === LINKED_DOCUMENT.saleReturn) {
    return go('eventmenu.saleReturnDetail', { ordersSn: businessSn })
  }
  // The client is already known from the request here, so no search is needed; 0 stands in when
  // there is none.
  if (kind === LINKED_DOCUMENT.clientRecord) {
    const item = { businessSn, oppositeSideId: clientId ?? 0 }
    return go('eventmenu.financeRecordDetail', { item })
  }
  // Other kinds carry no opposite side, so the finance records are searched by number to find it.
  // An empty result is reported as a lack of rights.
  const records = await whileHere(getRecordsOfNumber(businessSn))
  if (records.length === 0) return toastShow('权限不足！')
  // The search may return records with other numbers, so only an exact match supplies the opposite
  // side. Without one, the detail still opens with 0.
  const record = records.find((found) => found.businessSn === businessSn)
  return go('eventmenu.financeRecordDetail', {
    item: { businessSn, oppositeSideId: record?.oppositeSideId ?? 0 },
  })
}

/** Who the return is put down to, where the order was another's. Nothing when nobody was chosen. */
async function chooseSaler(orderSalerId: number | null): Promise<{ salerId?: number } | undefined> {
  // The two empty results differ for the caller: {} lets the refund go on without a named
  // salesperson, while undefined stops it.
  const own = AppContext.mainUserConfig?.userId
  if (!orderSalerId || orderSalerId === own) return {}
  // isStaffEnabled also answers false when its lookup fails, so such a failure skips the question
  // and does not block the refund.
  if (!(await whileHere(isStaffEnabled(orderSalerId)))) return {}
  const chosen = await chooseOption(
    '退货计入哪位销售员',
    [
      { value: own, text: '当前登录人' },
      { value: orderSalerId, text: '原订单销售员' },
    ],
    own,
  )
  return chosen && { salerId: chosen.value }
}

export function useAfterSales() {
  const screen = useScreen<'eventmenu.brdReturnOrderEdit'>()
  const { afterSalesSn } = screen.params
  const load = useLoad(() => getAfterSales(afterSalesSn))
  screen.onStale(['shopOrders', 'documents'], load.renew)
  screen.onReturn(load.reload)

  const goods = computed(() => load.data.value?.memberOrdersAfterSalesGoodsList ?? [])
  const { run, saving } = useSave()

  /** Only goods that come back are put down to somebody. */
  const refund = (question: string, ordersSn: string, returnedTo: number | null = null) =>
    run(async (ticket) => {
      // Fetched before the question is shown, because its text becomes part of that question.
      const warning = await whileHere(getRefundWarning(ordersSn))
      if (!(await showConfirm(question + warning, { buttons: ['取消', '确认退款'], danger: true })))
        return
      // Asked only after the refund is confirmed. With returnedTo left at null, chooseSaler
      // answers {} at once, so a refund without returned goods shows no second question.
      const choice = await chooseSaler(returnedTo)
      if (choice) await withSpinner(approveRefund(afterSalesSn, choice.salerId, ticket))
    })

  async function agreeReturnGood() {
    const question = '确认后，将允许买家将货物寄回，收到货物后可操作收货并退款'
    // Agreeing here does not yet send the decision. It fetches the known return address and hands
    // it to the address window together with the request number.
    if (!(await showConfirm(question, { buttons: ['取消', '同意退货'] }))) return
    const known = await whileHere(getReturnAddress())
    await openAddressWindow({ afterSalesSn, known })
  }

  function act(action: AfterSalesAction, detail: AfterSalesDetail) {
    // This one check covers all four actions, and it comes before a window opens or a request goes
    // out.
    if (!checkRight('memberOrderRefund')) return undefined
    const { ordersSn } = detail.memberOrdersAfterSalesVO
    switch (action) {
      case 'reject':
        return openRefusal({ afterSalesSn })
      case 'agreeToReturn':
        return agreeReturnGood()
      case 'receiveAndRefund':
        return refund(
          '请确认已收到货物并且验货正常后，再点击确认退款；点击确认退款后系统将执行退款操作',
          ordersSn,
          detail.memberOrdersAfterSalesRelationDTO.orderSalerId,
        )
      // No salesperson is passed, in contrast to the case above, because no goods come back.
      case 'refund':
        return refund('该申请无需退货，点击确认退款后系统将执行退款操作', ordersSn)
    }
  }

  async function contactBuyer(ordersSn: string) {
    const { consignee, consigneeCellphone: phone } = await whileHere(getShopOrder(ordersSn))
    if (!phone) return toastShow('买家没有留下电话')
    const answer = await showChoice(phone, ['取消', '复制号码', '拨打'], { title: consignee })
    // Answers count the buttons from 1, so 2 copies and 3 dials. Cancelling, which is 1, matches
    // neither line. Reordering the buttons means changing these numbers too.
    if (answer === 2) await copyText(phone)
    if (answer === 3) await dial(phone)
  }

  /** Such as the freight of a return that she is to pay. */
  async function collectFrom(id: number, ordersSn: string) {
    const { clientName } = await whileHere(getShopOrder(ordersSn))
    await openReceipt({ id, clientName })
  }

  async function showRecords(ordersSn: string) {
    const requests = await whileHere(getSimpleAfterSalesListByOrdersSn(ordersSn))
    await showActions(
      requests.map((request) => ({
        text: afterSalesTypeText(request.afterSalesType),
        note: returnOrderState(request)?.name,
        checked: request.afterSalesSn === afterSalesSn,
        // The request already on screen is ticked in the list, and choosing it does nothing, so
        // the same screen is not stacked on itself.
        run: () =>
          request.afterSalesSn !== afterSalesSn &&
          go('eventmenu.brdReturnOrderEdit', { afterSalesSn: request.afterSalesSn }),
      })),
      { title: '售后记录' },
    )
  }

  function menuOf(detail: AfterSalesDetail): WithGaps<MenuItem> {
    const { memberOrdersAfterSalesVO: request, memberOrdersAfterSalesRelationDTO: links } = detail
    const { orderClientId } = links
    // The count appears from 2 upwards: 3 gives 售后记录（3）, while 1 or a missing number gives the
    // plain label. An order without a client leaves a gap where the receipt item would be.
    return [
      { text: '联系买家', icon: 'phone-o', run: () => contactBuyer(request.ordersSn) },
      {
        text:
          Number(detail.afterSalesNumber) > 1
            ? `售后记录（${detail.afterSalesNumber}）`
            : '售后记录',
        icon: 'notes-o',
        run: () => showRecords(request.ordersSn),
      },
      orderClientId && {
        text: '客户收款',
        icon: 'gold-coin-o',
        right: 'clientFinanceManEdit',
        run: () => collectFrom(orderClientId, request.ordersSn),
      },
    ]
  }

  // The total is summed over the loaded goods themselves, not over the lines that toShownLines
  // prepares for the groups.
  return {
    load,
    saving,
    goodsGroup: computed(() => groupGoods(toShownLines(goods.value))),
    totalQuantity: computed(() => toNumber(sumBy(goods.value, (line) => line.unitQuantity))),
    act,
    menuOf,
    goBusinessSnOrderPage,
    copyReturnOrderAddress,
    goOrder: (ordersSn: string) => go('eventmenu.brdOrderEdit', { ordersSn }),
    // The goods number travels with a prefix in the id parameter: A1 is sent as goodsSnA1. Without
    // the right, the result is false and no screen opens.
    goBrdGoodsEdit: (goodsSn: string) =>
      checkRight('commodityManView') &&
      go('eventmenu.brdGoodsEdit', { brdGoodsId: `goodsSn${goodsSn}` }),
    showPictures: (urls: string[], index: number) => viewPictures({ urls, index }),
  }
}

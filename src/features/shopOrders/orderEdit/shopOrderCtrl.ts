/*
 * Drives the screen of one shop order: it loads the order, works out which step it waits for, and
 * offers the actions that fit. The loaded order passes through one computed value that corrects
 * its refund status, and prices, remark and menu all work from that value. Settling, shipping and
 * prices live in composables of their own, which are joined here. Stale orders or documents make
 * the order load again, while unsaved prices and remarks outlive such a reload and are guarded on
 * leaving.
 */
import { computed, ref, watch } from 'vue'
import { mayGoBack } from '@/domain/documents/detail/mayGoBack'
import { isGivenBack } from '@/domain/documents/rules/onlinePays'
import { ORDER_STATE } from '@/domain/documents/types'
import { findSale, getOrder, getOrderStanding } from '@/features/sales/api'
import { waitingStatus } from '@/features/sales/rules/savedOrders'
import { getUserAccResource } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { includeEmoji } from '@/foundation/core/text/texts'
import {
  checkRight,
  defineWindow,
  fromHere,
  go,
  goByName,
  keepBoth,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  whileHere,
} from '@/foundation/platform'
import { type MenuItem, useUnsavedGuard, type WithGaps } from '@/foundation/widgets'
import { getShopOrder, saveBusinessRemark } from '../api'
import { confirmRefunded, needsAgreement, openSale, showAgreement } from '../opening'
import { isOpenRequest } from '../rules/afterSales'
import { type GoodsGroup, soldForOrder } from '../rules/shopOrders'
import { MEMBER_ORDER_STATE, PAYMENT_TYPE, type ShopOrder } from '../types'
import { usePriceChanges } from './usePriceChanges'
import { useSettling } from './useSettling'
import { useShipping } from './useShipping'

const openConvertWindow = defineWindow(() => import('./ConvertWindow.vue'))
const GOODS_SCREEN = 'eventmenu.brdGoodsEdit'

/**
 * The standing is read at the tap, because a draft opens in its editor and any other sale in its
 * detail.
 */
const goSaleOrder = async (ordersSn: string) =>
  openSale(ordersSn, (await whileHere(getOrderStanding(ordersSn))).state)

/** A return of the order's part of the sale, whose lines know their goods. It takes this screen's place. */
async function copyForReturnOrder(shown: ShopOrder) {
  // Taken before the first await, since the user may have moved on by the time the sale is read.
  const { replace } = fromHere()
  const { wholesaleOrdersSn } = shown
  const { order, orderGood } = await whileHere(getOrder(wholesaleOrdersSn))
  // Shipped, it looks like one that was sold.
  if (order.state === ORDER_STATE.draft) return toastShow('销售单尚未出售，不能退货')
  // The sale may hold more than this order, so only the lines sold for it go into the copy.
  const goodsGroup = soldForOrder(shown, orderGood)
  if (!(await mayGoBack('out', !!waitingStatus({ order, orderGood: goodsGroup })))) return
  const isOpen = await replace('eventmenu.saleReturnEdit', { copyOrder: { order, goodsGroup } })
  // The reminder comes only if the return did open. Its amount needs a check because the buyer has
  // been paid back online already.
  if (isOpen && isGivenBack(shown)) toastShow('该订单已在线退款，请核对退款金额')
}

function goBrdGoodsEdit({ goodsSn, spuId, skuEnable }: GoodsGroup) {
  if (!checkRight('commodityManView')) return
  // Goods with SKUs are opened by their SPU id. Others go by number, marked with a prefix in the
  // id field: number A1 becomes goodsSnA1.
  const goods = skuEnable
    ? { brdGoodsSpuId: spuId, skuEnable }
    : { brdGoodsId: `goodsSn${goodsSn}` }
  return goByName(GOODS_SCREEN, goods)
}

function useBusinessRemark(order: () => ShopOrder | undefined) {
  // Both texts start empty and thus equal, so the first load counts as no change and may fill
  // them.
  const businessRemark = ref('')
  /** Unknown after a failed save, which may have arrived. */
  const storedRemark = ref<string | undefined>('')
  const isRemarkChanged = computed(() => businessRemark.value !== storedRemark.value)
  // The remark as it was last loaded, the common ground when a colleague's text and the typed one
  // are joined.
  let opened = { text: '' }
  watch(order, (loaded) => {
    // A reload must not take away what is being typed.
    if (!loaded || isRemarkChanged.value) return
    opened = { text: loaded.businessRemark }
    businessRemark.value = storedRemark.value = opened.text
  })
  const { saving, run } = useSave()
  const updateOrderBusinessRemark = () =>
    run(async () => {
      // Nothing is sent before the order is loaded.
      const { id, ordersSn } = order() ?? {}
      if (!id || !ordersSn) return
      if (includeEmoji(businessRemark.value)) return toastShow('备注不能包含特殊字符！')
      // A colleague may have written there since the order was read.
      const now = await whileHere(unlessFailed(getShopOrder(ordersSn)))
      // If the second read fails, the text loaded earlier stands in. An emptied remark is kept as
      // empty, since only a missing one falls back.
      const stored = { text: now?.businessRemark ?? opened.text }
      // Takes three texts: the one stored now, the one this edit began from and the typed one.
      // Without the middle one, nobody could tell which side had changed.
      const { text } = await keepBoth(stored, opened, { text: businessRemark.value })
      const failure = await saveBusinessRemark(id, text)
      // After a failure the stored text is undefined, which no typed text equals. The remark thus
      // still counts as changed, can be saved again and is not overwritten by a reload.
      storedRemark.value = failure ? undefined : text
      toastShow(failure ?? '保存备注成功！')
    })
  return { businessRemark, isRemarkChanged, isSavingRemark: saving, updateOrderBusinessRemark }
}

/** The step that the order waits for. */
type Step = 'transfer' | 'offline' | 'convert' | 'ship' | undefined

/**
 * While payment is due, the payment type decides: cash on delivery has to be accepted, a QR code
 * transfer has to be confirmed. With another type there is nothing for the merchant to do yet, and
 * the result is undefined.
 */
function nextStep({ state, paymentType }: ShopOrder): Step {
  const { toPay, toConfirm, toDeliver, toReceive } = MEMBER_ORDER_STATE
  if (state === toPay && paymentType === PAYMENT_TYPE.cod) return 'offline'
  if (state === toPay && paymentType === PAYMENT_TYPE.qrcodeTransfer) return 'transfer'
  if (state === toConfirm) return 'convert'
  // An order on its way to the buyer still answers with shipping, as one that is to be delivered
  // does.
  return state === toDeliver || state === toReceive ? 'ship' : undefined
}

const isShipped = ({ state }: ShopOrder) =>
  state === MEMBER_ORDER_STATE.toReceive || state === MEMBER_ORDER_STATE.completed

/** Its sale waits for this user. Who may not sell only ships. Once it is shipped, the sale alone tells. */
async function isToSell(order: ShopOrder): Promise<boolean> {
  // Checked first, so that without this right no sale is looked up.
  if (!getUserAccResource('wholesaleOrderEdit')) return false
  if (!isShipped(order)) return order.state === MEMBER_ORDER_STATE.toDeliver
  // An order without a sale number costs no request, and a sale that is not found counts as not
  // waiting.
  const sale = order.wholesaleOrdersSn && (await findSale(order.wholesaleOrdersSn))
  return !!sale && sale.state === ORDER_STATE.draft
}

export function useShopOrder() {
  const screen = useScreen<'eventmenu.brdOrderEdit'>()
  const { ordersSn } = screen.params
  const load = useLoad(async () => {
    // If going back fails, the agreement is not shown and the order loads as usual.
    const read = await getShopOrder(ordersSn)
    // Whoever opens it by its number alone could not ask before.
    if (needsAgreement(read) && (await screen.back())) await showAgreement(read)
    return { ...read, isToSell: await isToSell(read) }
  })
  const settling = useSettling()
  // After a refund was asked for here, the order may still be read with its old status. As long as
  // the status equals the one noted then, refund_pending is shown instead. If it was empty at the
  // request, empty reads as pending, and refund_success is shown as soon as it arrives.
  const data = computed(() => {
    const { value: read } = load.data
    return read && read.refundStatus === settling.outdatedRefundStatus.value
      ? { ...read, refundStatus: 'refund_pending' }
      : read
  })
  const order = () => data.value
  // A refund made here marks the documents stale, which leads back to this reload.
  screen.onStale(['shopOrders', 'documents'], load.renew)

  // Neither confirmed nor closed yet: such an order can be cancelled, and its prices can change if
  // it is unpaid.
  const isOpen = ({ state }: ShopOrder) =>
    state === MEMBER_ORDER_STATE.toPay || state === MEMBER_ORDER_STATE.toConfirm
  /** What was paid stays as it was paid. */
  const updatePriceAvailable = computed(() => {
    const shown = order()
    return (
      !!shown && isOpen(shown) && shown.paymentStatus !== 1 && getUserAccResource('shopOrderEdit')
    )
  })

  const prices = usePriceChanges(order, () => updatePriceAvailable.value)
  const remark = useBusinessRemark(order)
  useUnsavedGuard(() => remark.isRemarkChanged.value || prices.isPriceChanged.value)
  const shipping = useShipping(ordersSn)

  // Conditions that fail leave a gap in the list in place of an entry, so the order of the entries
  // stays fixed.
  function menuOf(shown: ShopOrder): WithGaps<MenuItem> {
    const { wholesaleOrdersSn, tradeSn, afterSales } = shown
    const requests = afterSales.afterSalesList
    return [
      shipping.unsubscribed.value &&
        nextStep(shown) === 'ship' && {
          text: '订阅并发货',
          icon: 'logistics',
          right: 'shopOrderEdit',
          run: () => shipping.subscribeAndShip(shown),
        },
      requests.some(isOpenRequest) && {
        text: '处理退款/退货',
        icon: 'after-sale',
        right: 'memberOrderRefund',
        run: () => settling.answerRequest(shown),
      },
      requests.length > 0 && {
        text: '查看售后单',
        icon: 'notes-o',
        run: () => settling.handleAfterSales(shown),
      },
      wholesaleOrdersSn &&
        isShipped(shown) && {
          text: '销售退货',
          icon: 'revoke',
          right: 'wholesaleRejectOrderEdit',
          run: () => copyForReturnOrder(shown),
        },
      tradeSn &&
        !isGivenBack(shown) && {
          text: '在线退款',
          icon: 'refund-o',
          danger: true,
          run: () => settling.refundOrderBySn(shown),
        },
      isOpen(shown) && {
        text: '撤销订单',
        icon: 'close',
        right: 'shopOrderEdit',
        danger: true,
        run: () => settling.destroyOrder(shown),
      },
    ]
  }

  // The corrected data replaces the raw data of the load, so that the screen and the actions see
  // the same refund status.
  return {
    load: { ...load, data },
    nextStep,
    menuOf,
    prices,
    updatePriceAvailable,
    settling,
    shipping,
    remark,
    goBrdGoodsEdit,
    goSaleOrder,
    // Each step runs only if the one before agreed: the right, then the question about refunded
    // orders, then the window.
    convert: async (shown: ShopOrder) =>
      checkRight('shopOrderEdit') &&
      (await confirmRefunded([shown])) &&
      openConvertWindow({ order: shown }),
    goMember: ({ memberId }: ShopOrder) =>
      memberId && go('eventmenu.brdMemberEdit', { id: memberId }),
  }
}

/*
 * Feeds the sales tab: the figures of the micro-shop, the tip about the receipt code and the links
 * out of the app. Entering the screen starts the reads, and their results reach the page through
 * refs and computed values, so the page itself waits for nothing. The order status and the unread
 * count are shared with other parts of the app and are only read here.
 */
import { computed, ref } from 'vue'
import { showScanPayQRCode } from '@/domain/documents/online/receiptCode/showReceiptCode'
import { askForRatingOnce } from '@/features/settings/offers'
import { getOrdersByDay } from '@/features/shop/figuresApi'
import { orderFigures } from '@/features/shop/rules/orderFigures'
import { AppContext, getUserAccResource } from '@/foundation/core/appContext'
import { unlessFailed, withQuery } from '@/foundation/core/http'
import { remembered } from '@/foundation/core/remembered'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { useScreen } from '@/foundation/platform'
import { useScanner } from '@/foundation/services'
import { unread } from '@/foundation/services/chat/unread'
import { openLink } from '@/foundation/services/links/links'
import { brdOrderStatus, getBrdOrderStatus } from '@/foundation/services/shopOrders/pendingOrders'

/**
 * With nobody signed in, the empty object keeps the destructuring from throwing, and both ids are
 * undefined.
 */
function goBusinessSchool() {
  const { userId, cid } = AppContext.mainUserConfig ?? {}
  const page = `${ServerConfig.cvoServer}/divIvoHtml/m/businessSchool/tavrelCollege.html`
  return openLink(withQuery(page, { userId, cid }), true)
}

/** It goes once the receipt code has been asked for. */
const hasReceiptCodeTip = remembered('isShowMainScanPayQRCodeTip', {
  for: 'company',
  as: ['1', '0'],
  usual: true,
})

/**
 * Has to be called during a component's setup, since it takes hold of the screen and the scanner.
 */
export function useSalesTab() {
  const screen = useScreen()
  /** Unknown until it has been read. */
  const ordersNumber = ref<number>()
  // Devices hold the tip from the first visit on.
  if (hasReceiptCodeTip.value) hasReceiptCodeTip.value = true

  // The scanner stays connected, but a code means nothing here.
  useScanner()
  screen.onEnter(askForRatingOnce)
  screen.onEnter(getBrdOrderStatus)
  // Without the right nothing is requested and the number stays unknown.
  screen.onEnter(async () => {
    if (!getUserAccResource('shopInfoView')) return
    const days = await unlessFailed(getOrdersByDay())
    // A failed read sets the number back to unknown, so an older count is not passed off as
    // current. Zero orders remain a real 0.
    ordersNumber.value = days && orderFigures(days).ordersNumber
  })

  // `waitingInShop` is computed, so its texts follow the shared counts whenever these change,
  // without another read here.
  return {
    ordersNumber,
    waitingInShop: computed(() => [
      { label: '待确认', text: brdOrderStatus.value.orderPending },
      { label: '待出售', text: brdOrderStatus.value.orderForSale },
      { label: '待收货', text: brdOrderStatus.value.orderToBeReceived },
      { label: '售后', text: brdOrderStatus.value.orderAfterSales },
      { label: '客户咨询', text: unread.timUnreadMsgCount },
    ]),
    hasReceiptCodeTip,
    showReceiptCode() {
      // The tip is dropped before the code is shown, so it is gone even if showing the code fails.
      hasReceiptCodeTip.value = false
      return showScanPayQRCode('salesTab')
    },
    gotoSignedInfo: () => openLink(`${ServerConfig.mmsServer}/sign/information.ac?sys=zel`, true),
    goBusinessSchool,
  }
}

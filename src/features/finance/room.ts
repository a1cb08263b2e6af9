/*
 * Declares what the finance feature offers the app: record numbers it can open, receipts it can
 * print, screens with the right each needs, and entries of the function menu. Screens, print code
 * and the receipt action are reached through `import()` inside functions, so their modules load
 * when first called and not with this table. The menu entries are tied to the screens by name:
 * their `state` has to be a key of `screens`.
 */
import calculator from '@phosphor-icons/core/duotone/calculator-duotone.svg?raw'
import cashFlow from '@phosphor-icons/core/duotone/arrows-down-up-duotone.svg?raw'
import { financeStatistics, saleBusiness } from '@/foundation/core/constants/menuType'
import { OrderType } from '@/foundation/core/constants/orderType'
import type { Room } from '@/foundation/platform'

export default {
  ownRecordKinds: [
    {
      prefix: 'KS',
      name: '快速收款',
      // The import sits inside the function, so `receiptActions` is fetched when a receipt is
      // opened. The refund kind below has a prefix and a name but no `open`.
      open: async (sn) => (await import('./quickReceipt/receiptActions')).showReceipt(sn),
    },
    { prefix: 'KT', name: '快速收款退款' },
  ],
  prints: [
    {
      orderType: OrderType.fastReceiptOrder,
      // The real document and the sample come from the same lazily loaded module; `job` is handed
      // through unchanged.
      loadDocument: async (sn, job) => (await import('./print')).loadReceipt(sn, job),
      loadSample: async () => (await import('./print')).loadSample(),
      hasAutoPrint: true,
    },
  ],
  screens: {
    'eventmenu.cash': {
      load: () => import('./quickReceipt/QuickReceipt.vue'),
      right: 'clientFinanceManReceipt',
    },
    'eventmenu.cashHistory': {
      load: () => import('./quickReceipt/CashHistory.vue'),
      right: 'clientFinanceManView',
    },
    'eventmenu.posManage': { load: () => import('./posManage/PosManage.vue') },
    'eventmenu.weChatPublic': { load: () => import('./noticeAccount/WeChatPublic.vue') },
    'eventmenu.accountFinanceList': {
      load: () => import('./summary/AccountFinanceList.vue'),
      right: 'financeManView',
    },
    'eventmenu.accountFinanceRecord': {
      load: () => import('./flow/AccountFinanceRecord.vue'),
      right: 'financeManView',
    },
    'eventmenu.accountTransfer': {
      load: () => import('./transfers/AccountTransfer.vue'),
      right: 'financeManChargeEdit',
    },
    'eventmenu.proxyCollection': {
      load: () => import('./proxy/ProxyCollection.vue'),
      right: 'proxyAccountCashView',
    },
    'eventmenu.financeRecordDetail': {
      load: () => import('./recordDetail/FinanceRecordDetail.vue'),
      // The right follows from the record's number, as one screen shows several kinds. "JZ" is
      // tested first and wins if both marks occur. "FK1" needs the supplier right, and "SK1",
      // having neither mark, falls to the client right. `item` is destructured at once, so the
      // screen cannot be judged without its params.
      right({ item: { businessSn } }) {
        if (businessSn.includes('JZ')) return 'financeManView'
        return businessSn.includes('FK') ? 'supplierFinanceManView' : 'clientFinanceManView'
      },
      needsParams: true,
    },
  },
  // prettier-ignore
  functions: [
    { key: 'FASTRECEIPT', hashValue: '23', name: '快速收款', hint: '不开单直接收', drawing: calculator, state: 'eventmenu.cash', heading: saleBusiness, place: 170 },
    { key: 'ACCOUNTFINANCE', hashValue: '63', name: '资金流水', hint: '收支、记账', drawing: cashFlow, state: 'eventmenu.accountFinanceList', heading: financeStatistics, place: 810 },
  ],
} satisfies Room

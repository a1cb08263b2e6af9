import { computed } from 'vue'
import { useBesides } from '@/domain/documents/detail/useBesides'
import type { ShownDocument } from '@/domain/documents/detail/useShownDocument'
import { findOpenOrder } from '@/features/clients/ledger/api'
import { openReceipt } from '@/features/clients/pickers/money'
import { balanceFigure } from '@/features/clients/rules/balance'
import { getClientBanlance } from '@/features/clients/api'
import { kindOfNumber } from '@/domain/documents/kinds'
import { unlessFailed } from '@/foundation/core/http'
import { getUserAccResource } from '@/foundation/core/appContext'
import { lbMoney } from '@/foundation/core/numbers/money'
import { go, useScreen } from '@/foundation/platform'
import { openDebt, SALE, SALE_RETURN } from '../orderKinds'
import { moneyWaysOf } from '../rules/exchange'
import { askedFor } from '../rules/savedOrders'
import { getSetOff } from '../returnEdit/returnsOfSale'
import type { OrderDetail, SaleOrder } from '../types'

/** What the order still asks for, what has been set off against that, and what its client owes in all. */
export function useOrderDebt({ ordersSn, detail, order, isBooked }: ShownDocument<OrderDetail>) {
  const isDueToShop = computed(() => {
    const shown = detail.data.value
    return !!shown && moneyWaysOf(shown.order, shown.orderGood).isDueToShop
  })
  const hasClient = computed(() => !!order.value?.clientId)

  const findListed = async () => (await findOpenOrder({ ordersSn }))?.receiptRemain ?? 0

  async function loadOpenAmount(shown: SaleOrder, listed: number, banlance?: number) {
    const known = shown.lacksReceipts ? undefined : shown.receiptRemain
    if (!isDueToShop.value) {
      // It has raised her balance, or lowered what she owed, and nobody is to pay it out.
      const left = known ?? -listed
      return { owed: 0, left, setOff: { label: SALE_RETURN.texts.open, amount: left } }
    }
    const { owed, left, covered } = askedFor(listed, banlance, known)
    const mayHaveReturns = covered > 0 && kindOfNumber(ordersSn) === SALE
    const returned = mayHaveReturns ? await unlessFailed(getSetOff(ordersSn, shown.clientId)) : 0
    // Other money may have come before its returns, and nothing tells which of them has covered it.
    return { owed, left, setOff: { label: returned === 0 ? '余额抵' : '已抵', amount: covered } }
  }
  async function loadFigures(shown: SaleOrder) {
    const [balance, listed] = await Promise.all([
      unlessFailed(getClientBanlance(shown.clientId)),
      isBooked.value ? unlessFailed(findListed()) : undefined,
    ])
    const banlance = balance?.banlance
    const open = listed === undefined ? undefined : await loadOpenAmount(shown, listed, banlance)
    return { banlance, open }
  }
  const figures = useBesides(order, (shown) => hasClient.value && loadFigures(shown))
  // A top-up may pay for it while it is shown.
  useScreen().onStale('balances', figures.reload)
  const banlance = computed(() => figures.data.value?.banlance)
  const open = computed(() => (isBooked.value ? figures.data.value?.open : undefined))

  const balanceText = computed(() => {
    if (!banlance.value) return ''
    const { label, amount } = balanceFigure(banlance.value)
    return `${label} ${lbMoney(amount)}`
  })

  /** Her ledger opens the receipt over itself. Who may not see ledgers gets it over the order. */
  async function collect() {
    if (!order.value) return
    const { clientId, clientName } = order.value
    const clientBanlance = banlance.value
    if (getUserAccResource('clientFinanceManView')) {
      return go('eventmenu.clientDebtDetail', {
        oppositeSideId: clientId,
        clientName,
        clientBanlance,
        detailOrdersSn: ordersSn,
      })
    }
    await openReceipt({ id: clientId, clientName, balance: clientBanlance }, { ordersSn })
    // What has come in is no longer asked for.
    await detail.reload()
  }

  return {
    /** Nothing while unknown, as without the right. */
    open,
    /** What payments and receipts have left. An order tells it to all who may see that. */
    left: computed(() => {
      if (!order.value || !isBooked.value || !hasClient.value) return undefined
      return order.value.lacksReceipts ? open.value?.left : order.value.receiptRemain
    }),
    balanceText,
    openDebt: computed(() => openDebt()),
    mayCollect: computed(() => isDueToShop.value && getUserAccResource('clientFinanceManReceipt')),
    collect,
  }
}

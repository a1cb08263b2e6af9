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
import { less, sumBy, toNumber } from '@/foundation/core/numbers/exact'
import { lbMoney } from '@/foundation/core/numbers/money'
import { go } from '@/foundation/platform'
import { openDebt, SALE, SALE_RETURN } from '../orderKinds'
import { moneyWaysOf } from '../rules/exchange'
import { queryRelatedOrderSn } from '../saleList/api'
import type { OrderDetail } from '../types'

/** What the order's client owes, on this order and in all. The order itself tells neither. */
export function useOrderDebt({ ordersSn, detail, order, isBooked }: ShownDocument<OrderDetail>) {
  const isDueToShop = computed(() => {
    const shown = detail.data.value
    return !!shown && moneyWaysOf(shown.order, shown.orderGood).isDueToShop
  })
  const hasClient = computed(() => !!order.value?.clientId)

  /** The returns of a sale whose amounts are still to be set off against what is open on it. */
  async function findOpenReturns() {
    const related = await queryRelatedOrderSn(ordersSn)
    const returns = (related?.afterSalesSn ?? []).map((sn) => findOpenOrder({ ordersSn: sn }))
    return (await Promise.all(returns)).flatMap((one) => (one && one.receiptRemain < 0 ? one : []))
  }

  async function loadOpenAmount() {
    const remain = (await findOpenOrder({ ordersSn }))?.receiptRemain ?? 0
    const mayBeLower = remain > 0 && kindOfNumber(ordersSn) === SALE
    const returns = (mayBeLower && (await unlessFailed(findOpenReturns()))) || []
    const lowered = -toNumber(sumBy(returns, (one) => one.receiptRemain))
    const amount = isDueToShop.value ? remain : -remain
    const returnSns = returns.map((one) => one.ordersSn)
    return { amount, owed: less(amount, lowered), returnSns }
  }
  async function loadFigures(clientId: number) {
    const [balance, open] = await Promise.all([
      unlessFailed(getClientBanlance(clientId)),
      isBooked.value ? unlessFailed(loadOpenAmount()) : undefined,
    ])
    return { banlance: balance?.banlance, open }
  }
  const figures = useBesides(order, ({ clientId }) => hasClient.value && loadFigures(clientId))
  const banlance = computed(() => figures.data.value?.banlance)
  const open = computed(() => (isBooked.value ? figures.data.value?.open : undefined))

  /**
   * An order asks for no more than its client owes in all: what she has in hand covers the rest. Nor is
   * more paid out for a return than she has in hand: the rest has lowered her debt.
   */
  const covered = computed(() => {
    if (!open.value || banlance.value === undefined) return 0
    const inAll = isDueToShop.value ? banlance.value : -banlance.value
    return less(open.value.owed, Math.max(inAll, 0))
  })

  const balanceText = computed(() => {
    if (!banlance.value) return ''
    const { label, amount } = balanceFigure(banlance.value)
    return `${label} ${lbMoney(amount)}`
  })

  /** Her ledger opens the receipt over itself. Who may not see ledgers gets it over the order. */
  async function collect() {
    if (!order.value) return
    const { clientId, clientName } = order.value
    const returnSns = open.value?.returnSns
    const clientBanlance = banlance.value
    if (getUserAccResource('clientFinanceManView')) {
      return go('eventmenu.clientDebtDetail', {
        oppositeSideId: clientId,
        clientName,
        clientBanlance,
        detailOrdersSn: ordersSn,
        detailReturnSns: returnSns,
      })
    }
    await openReceipt(
      { id: clientId, clientName, balance: clientBanlance },
      { ordersSn, returnSns },
    )
    // What has come in is no longer asked for.
    await detail.reload()
  }

  return {
    /** Below 0 when it is open the other way. Nothing while unknown, as without the right. */
    openAmount: computed(() => open.value?.amount),
    /** What is left of that to ask for, after the order's returns and her balance. */
    owedAmount: computed(() => less(open.value?.owed ?? 0, covered.value)),
    covered,
    coveredLabel: computed(() => (isDueToShop.value ? '余额抵' : '抵欠款')),
    balanceText,
    openDebt: computed(() => openDebt((isDueToShop.value ? SALE : SALE_RETURN).texts)),
    mayCollect: computed(() => isDueToShop.value && getUserAccResource('clientFinanceManReceipt')),
    collect,
  }
}

import { computed, watch } from 'vue'
import { sum, toNumber } from '@/foundation/core/numbers/exact'
import { lbMoney } from '@/foundation/core/numbers/money'
import { showChoice } from '@/foundation/platform'
import type { Payback } from '@/domain/documents/editor/checkSource'
import type { EditedDocument } from '@/domain/documents/editor/types'
import { useAmounts } from '@/domain/documents/editor/useAmounts'
import type { Heading } from '@/domain/documents/editor/useHeading'
import { usePayments } from '@/domain/documents/editor/usePayments'
import { totalPaid } from '@/domain/documents/rules/payments'
import { restToPay } from '@/domain/documents/rules/totals'
import { lastReturnChoices as lastChoices } from '../lastOrder'
import type { OrderClient } from '../orderClient/useOrderClient'
import type { OrderPromotions } from '../promotions/useOrderPromotions'
import { openInDraft } from '../rules/refund'
import { saleWipeZero } from '../settings'
import type { ReturnOpening } from './opening'
import { moneyOfSale } from './saleMoney'
import type { SaleOfReturn } from './settledSale'

const CONFIRM = 1

/** What of a sale's goods is not in the till, as the user would say it. */
function notInHandOf({ open, letOff, notInTill, isDoubtful }: SaleOfReturn): string {
  const elsewhere = toNumber(sum(notInTill.values()))
  const facts = [
    open > 0 && `还有 ${lbMoney(open)} 未收`,
    elsewhere > 0 && `${isDoubtful ? '可能' : ''}有 ${lbMoney(elsewhere)} 已在线退款或由余额支付`,
    letOff > 0 && `有 ${lbMoney(letOff)} 优惠`,
  ]
  return facts.filter(Boolean).join('，')
}

const verbOf = (isToShop: boolean) => (isToShop ? '收' : '退')

/** Only the difference between what comes back and what goes in exchange is paid, by either side. */
export function useReturnMoney(
  order: EditedDocument<ReturnOpening> & { heading: Heading },
  { saleClient }: OrderClient,
  { promotions }: OrderPromotions,
) {
  const { store, header, opening } = order
  const goesBack = computed(() =>
    toNumber(sum([store.sums.totalAmount, promotions.value.pointCash])),
  )
  const isDueToShop = computed(() => goesBack.value < 0)
  const payOrCharge = computed(() => header.payOrCharge ?? (isDueToShop.value ? 1 : 0))

  const ofSale = moneyOfSale(opening, {
    isDueToShop: () => isDueToShop.value,
    isOfAnother: (soldTo) => !saleClient.value.text || saleClient.value.val !== soldTo,
  })
  const amounts = useAmounts(order, {
    lastChoices,
    linesAmount: () => Math.abs(goesBack.value),
    wipeZeroRule: saleWipeZero(),
    autoWipeZero: ofSale.autoWipeZero,
    keepsTypedWipeZero: ofSale.keepsTypedWipeZero,
  })
  /** What was let off the goods that come back, and cannot come off so small a difference. */
  const givenAway = () => (header.isSetWipeZero ? 0 : ofSale.beyond(amounts.beforeWipeZero.value))
  const draft = opening.saved && {
    isDueToShop: isDueToShop.value,
    isPaidToShop: payOrCharge.value === 1,
    due: amounts.totalInvoiceAmount.value,
    paid: totalPaid(opening.payments),
    isLetOff: ofSale.keepsTypedWipeZero,
  }
  function staysOpen() {
    if (isDueToShop.value) return 0
    const isSaleKnown = opening.settled || !draft
    return isSaleKnown ? ofSale.notPaidOut() : openInDraft(draft, amounts.totalInvoiceAmount.value)
  }
  const paying = usePayments(
    { ...order, amounts },
    {
      lastChoices,
      // What she has in hand neither pays for an exchange nor lessens a refund.
      party: () => ({ id: saleClient.value.val, name: saleClient.value.text }),
      verb: () => verbOf(isDueToShop.value),
      paidVerb: () => verbOf(payOrCharge.value === 1),
      keepsSecond: true,
      staysOpen,
      online: true,
    },
  )

  /** What of the amount due may be paid out as the sale stands by now, unless it is all of it. */
  function paybackOf(sale: SaleOfReturn): Payback | undefined {
    const shares = ofSale.shares(sale)
    const letOff = Math.min(shares.letOff, amounts.beforeWipeZero.value)
    const followsSale = letOff > 0 && !header.isSetWipeZero
    const notLetOff = followsSale ? restToPay(letOff, amounts.wipeZero.value) : 0
    const staysHere = toNumber(sum([notLetOff, shares.notPaidOut]))
    if (staysHere === 0) return undefined
    function take() {
      ofSale.sale.value = sale
      if (notLetOff > 0) header.wipeZero = letOff
    }
    return {
      most: restToPay(amounts.totalInvoiceAmount.value, staysHere),
      reason: notInHandOf(sale),
      take: sale.isDoubtful ? undefined : take,
    }
  }

  watch(
    [goesBack, amounts.totalInvoiceAmount, () => saleClient.value.text],
    () => (header.payOrCharge = undefined),
  )

  async function changeCharge() {
    const isReceipt = payOrCharge.value === 1
    const question = `切换后填写的金额为【${isReceipt ? '退款' : '收款'}金额】`
    const looks = { title: '收款/退款切换', main: CONFIRM }
    const choice = await showChoice(question, ['确认', '取消'], looks)
    if (choice === CONFIRM) header.payOrCharge = isReceipt ? 0 : 1
  }

  return { amounts, givenAway, paying, paybackOf, isDueToShop, payOrCharge, changeCharge }
}

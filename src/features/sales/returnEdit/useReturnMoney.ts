import { computed, watch } from 'vue'
import { sum, toNumber } from '@/foundation/core/numbers/exact'
import { showChoice } from '@/foundation/platform'
import type { EditedDocument } from '@/domain/documents/editor/types'
import { useAmounts } from '@/domain/documents/editor/useAmounts'
import type { Heading } from '@/domain/documents/editor/useHeading'
import { usePayments } from '@/domain/documents/editor/usePayments'
import { totalPaid } from '@/domain/documents/rules/payments'
import { lastReturnChoices as lastChoices } from '../lastOrder'
import type { OrderClient } from '../orderClient/useOrderClient'
import type { OrderPromotions } from '../promotions/useOrderPromotions'
import { openInDraft } from '../rules/refund'
import { saleWipeZero } from '../settings'
import type { ReturnOpening } from './opening'
import { moneyOfSale } from './saleMoney'

const CONFIRM = 1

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

  /** What the sale's client owes or has in hand for it is nothing to another one either. */
  const soldTo = opening.settled?.clientId ?? opening.saleClient.val
  const isOfAnother = () => saleClient.value.val !== soldTo
  const ofSale = moneyOfSale(opening, {
    isDueToShop: () => isDueToShop.value,
    isAnonymous: () => !saleClient.value.text || isOfAnother(),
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

  return { amounts, givenAway, paying, isDueToShop, payOrCharge, changeCharge }
}

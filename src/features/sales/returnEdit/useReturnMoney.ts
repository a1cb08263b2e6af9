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
import { neverPaidInDraft, neverPaidOf } from '../rules/refund'
import { wipeZeroOfReturn } from './letOff'
import type { ReturnOpening } from './opening'

const CONFIRM = 1

const verbOf = (isToShop: boolean) => (isToShop ? '收' : '退')

/** Only the difference between what comes back and what goes in exchange is paid, by either side. */
export function useReturnMoney(
  order: EditedDocument<ReturnOpening> & { heading: Heading },
  { saleClient, facts }: OrderClient,
  { promotions }: OrderPromotions,
) {
  const { store, header, opening } = order
  const goesBack = computed(() =>
    toNumber(sum([store.sums.totalAmount, promotions.value.pointCash])),
  )
  const isDueToShop = computed(() => goesBack.value < 0)
  const payOrCharge = computed(() => header.payOrCharge ?? (isDueToShop.value ? 1 : 0))

  const letOff = wipeZeroOfReturn(opening, () => isDueToShop.value)
  const amounts = useAmounts(order, {
    lastChoices,
    linesAmount: () => Math.abs(goesBack.value),
    ...letOff,
  })
  /** What was let off the goods that come back, and cannot come off so small a difference. */
  const givenAway = () => (header.isSetWipeZero ? 0 : letOff.beyond(amounts.beforeWipeZero.value))
  const ways = () => ({ isDueToShop: isDueToShop.value, isPaidToShop: payOrCharge.value === 1 })
  const leftOpen = () =>
    neverPaidInDraft(ways(), amounts.totalInvoiceAmount.value, totalPaid(opening.payments))
  /** A draft that has left some of it open does so still. */
  const neverPaidBefore = opening.saved ? leftOpen() : 0
  function staysOpen() {
    if (isDueToShop.value) return 0
    if (opening.isRefunded) return Infinity
    if (!opening.settled) return neverPaidBefore
    const due = amounts.totalInvoiceAmount.value
    return neverPaidOf(opening.settled, { due, owed: facts.value.banlance }, amounts.places)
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

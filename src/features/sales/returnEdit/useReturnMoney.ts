import { computed, watch } from 'vue'
import { add, less, sum, toNumber } from '@/foundation/core/numbers/exact'
import { lbMoney } from '@/foundation/core/numbers/money'
import { showChoice } from '@/foundation/platform'
import type { SourceNow } from '@/domain/documents/editor/confirmSource'
import type { EditedDocument } from '@/domain/documents/editor/types'
import { useAmounts } from '@/domain/documents/editor/useAmounts'
import type { Heading } from '@/domain/documents/editor/useHeading'
import { usePayments } from '@/domain/documents/editor/usePayments'
import { totalPaid } from '@/domain/documents/rules/payments'
import { totalAmountOf } from '@/domain/lines/rules/lines'
import type { OrderLine } from '@/domain/lines/rules/types'
import { lastReturnChoices as lastChoices } from '../lastOrder'
import type { OrderClient } from '../orderClient/useOrderClient'
import type { OrderPromotions } from '../promotions/useOrderPromotions'
import { atPricesSold, takenOffSale } from '../rules/orderLines'
import { openInDraft } from '../rules/refund'
import type { OrderGood } from '../types'
import type { ReturnOpening } from './opening'
import { moneyOfSale, NO_SALE } from './saleMoney'
import type { SaleOfReturn } from './settledSale'

const CONFIRM = 1

interface Changed {
  isOfAnother: boolean
  isCheaper: boolean
  takenOff: readonly OrderLine[]
}

/** What decides the money of a sale's return, as the user would say it. */
function factsOf(
  { clientName, open, letOff, notInTill, isDoubtful }: SaleOfReturn,
  { isOfAnother, isCheaper, takenOff }: Changed,
): string {
  const elsewhere = toNumber(sum(notInTill.values()))
  const facts = [
    isOfAnother && `的客户是“${clientName}”`,
    takenOff.length > 0 && `已没有${takenOff.map((line) => `“${line.name}”`).join('')}`,
    isCheaper && '售价低于本单',
    open > 0 && `还有 ${lbMoney(open)} 未收`,
    elsewhere > 0 && `${isDoubtful ? '可能' : ''}有 ${lbMoney(elsewhere)} 已在线退款或由余额支付`,
    letOff > 0 && `有 ${lbMoney(letOff)} 优惠`,
  ]
  return facts.filter(Boolean).join('，') || '已收清'
}

const verbOf = (isToShop: boolean) => (isToShop ? '收' : '退')

/** Only the difference between what comes back and what goes in exchange is paid, by either side. */
export function useReturnMoney(
  order: EditedDocument<ReturnOpening> & { heading: Heading },
  { saleClient }: Pick<OrderClient, 'saleClient'>,
  { promotions }: Pick<OrderPromotions, 'promotions'>,
) {
  const { store, header, opening } = order
  const goesBack = computed(() => add(store.sums.totalAmount, promotions.value.pointCash))
  const isDueToShop = computed(() => goesBack.value < 0)
  const payOrCharge = computed(() => header.payOrCharge ?? (isDueToShop.value ? 1 : 0))

  const isForAnother = (soldTo: number) => !saleClient.value.text || saleClient.value.val !== soldTo
  const ofSale = moneyOfSale(opening, {
    isDueToShop: () => isDueToShop.value,
    isOfAnother: isForAnother,
  })
  const isForFirst = () =>
    saleClient.value.val === opening.saleClient.val &&
    !saleClient.value.text === !opening.saleClient.text
  const ofCopied = { sourceSn: header.sourceSn, sale: ofSale.sale.value }
  /** For another client the return that was copied is only a pattern: her goods are not of its sale. */
  function followClient(isFirst: boolean) {
    header.sourceSn = isFirst ? ofCopied.sourceSn : undefined
    ofSale.sale.value = isFirst ? ofCopied.sale : NO_SALE
  }
  if (opening.isRepeated) watch(isForFirst, followClient)
  const amounts = useAmounts(order, {
    lastChoices,
    linesAmount: () => Math.abs(goesBack.value),
    rounding: ofSale.rounding,
  })
  const isTyped = () => ofSale.mayHaveShare && header.wipeZero?.by === 'user'
  /** What was let off the goods that come back, and cannot come off so small a difference. */
  const givenAway = () => (isTyped() ? 0 : ofSale.beyond(amounts.beforeWipeZero.value))
  const draft = opening.saved && {
    isDueToShop: isDueToShop.value,
    isPaidToShop: payOrCharge.value === 1,
    due: amounts.totalInvoiceAmount.value,
    paid: totalPaid(opening.payments),
    isLetOff: ofSale.mayHaveShare,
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

  /** What a draft leaves unpaid of a sale that was settled then as it is now, was left on purpose. */
  const isSettledAsStored = ({ settledAt }: SaleOfReturn) =>
    !!settledAt && settledAt <= (opening.saved?.updateTime ?? 0)

  /** What the return comes to by its sale as that is now. */
  function moneyNow(sale: SaleOfReturn, orderGood: readonly OrderGood[]): SourceNow {
    const takenOff = takenOffSale(store.lines, orderGood)
    const lines = atPricesSold(store.lines, orderGood, store.policy)
    const cheaper = lines.filter((line, place) => line !== store.lines[place])
    const isCheaper = cheaper.some((line) => takenOff.every((own) => own.goodsSn !== line.goodsSn))
    const saved = sum([store.sums.totalAmount, -totalAmountOf(lines, store.policy)])
    // Below 0 the goods in exchange cost her more by now, and it is due to the shop instead.
    const beforeWipeZero = toNumber(
      saved.times(isDueToShop.value ? 1 : -1).plus(amounts.beforeWipeZero.value),
    )
    const shared = ofSale.sharedWipeZero(beforeWipeZero, sale, lines)
    const wipeZero = (isTyped() ? undefined : shared) ?? amounts.wipeZero.value
    const isOfAnother = sale.clientId > 0 && isForAnother(sale.clientId)
    const due = less(Math.abs(beforeWipeZero), wipeZero)
    return {
      due: beforeWipeZero < 0 ? 0 - due : due,
      staysOpen: ofSale.shares(sale, lines).notPaidOut,
      reason: factsOf(sale, { isOfAnother, isCheaper, takenOff }),
      mayPayLess: sale.isUnsure || isSettledAsStored(sale),
      isDoubtful: sale.isDoubtful || takenOff.length > 0,
      take() {
        cheaper.forEach((line) => store.loadOver(line))
        ofSale.sale.value = sale
        // What is not due to another client is due again once the user has put the client right.
        if (wipeZero !== amounts.wipeZero.value && !isOfAnother)
          header.wipeZero = { amount: wipeZero, by: 'sale' }
      },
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

  return { amounts, givenAway, paying, moneyNow, isDueToShop, payOrCharge, changeCharge }
}

import { computed, shallowRef, watch } from 'vue'
import { add } from '@/foundation/core/numbers/exact'
import { showChoice } from '@/foundation/platform'
import type { EditedDocument } from '@/domain/documents/editor/types'
import { useAmounts } from '@/domain/documents/editor/useAmounts'
import type { Heading } from '@/domain/documents/editor/useHeading'
import { usePayments } from '@/domain/documents/editor/usePayments'
import { totalPaid } from '@/domain/documents/rules/payments'
import { returnMoney, type SourceMoney } from '@/domain/documents/rules/returnMoney'
import { companyRounding } from '@/domain/documents/settings'
import { lastReturnChoices as lastChoices } from '../lastOrder'
import type { OrderClient } from '../orderClient/useOrderClient'
import type { OrderPromotions } from '../promotions/useOrderPromotions'
import { saleOfDraft } from '../rules/refund'
import type { ReturnOpening } from './opening'
import type { SaleOfReturn } from './settledSale'

const CONFIRM = 1

const verbOf = (isToShop: boolean) => (isToShop ? '收' : '退')

/** Whose a sale was is known only once it was read. */
type Source = SourceMoney & Partial<Pick<SaleOfReturn, 'clientId'>>

const NO_SALE: Source = { goods: new Map() }

/** Only the difference between what comes back and what goes in exchange is paid, by either side. */
export function useReturnMoney(
  order: EditedDocument<ReturnOpening> & { heading: Heading },
  { saleClient }: Pick<OrderClient, 'saleClient'>,
  { promotions }: Pick<OrderPromotions, 'promotions'>,
) {
  const { store, header, opening } = order
  const { sourceSn } = header
  const rounding = companyRounding('sale')
  const terms = () => ({
    lines: store.lines,
    policy: store.policy,
    pointCash: promotions.value.pointCash,
    header,
    rounding,
  })
  const paidOut = header.payOrCharge === 1 ? 0 : totalPaid(opening.payments)
  const told = () => (opening.saved ? saleOfDraft(terms(), paidOut) : NO_SALE)
  const sale = shallowRef<Source>(opening.settled ?? told())

  const isForAnother = ({ clientId }: Source) =>
    clientId !== undefined && (!saleClient.value.text || saleClient.value.val !== clientId)
  const moneyBy = (source: Source, lines = store.lines) =>
    returnMoney({ ...terms(), lines, source, isForAnother: isForAnother(source) })
  const money = computed(() => moneyBy(header.sourceSn === sourceSn ? sale.value : NO_SALE))

  // A wipe-zero that was typed for one client would take the place of what is not due to the next.
  watch(
    () => isForAnother(sale.value),
    () => (header.wipeZero = undefined),
  )

  // For another client the return that was copied is only a pattern: her goods are not of its sale.
  const isForFirst = () =>
    saleClient.value.val === opening.saleClient.val &&
    !saleClient.value.text === !opening.saleClient.text
  if (opening.isRepeated) {
    watch(isForFirst, (isFirst) => (header.sourceSn = isFirst ? sourceSn : undefined))
  }

  const goesBack = computed(() => add(store.sums.totalAmount, promotions.value.pointCash))
  const isDueToShop = computed(() => goesBack.value < 0)
  const payOrCharge = computed(() => header.payOrCharge ?? (isDueToShop.value ? 1 : 0))
  const amounts = useAmounts(order, {
    lastChoices,
    linesAmount: () => Math.abs(goesBack.value),
    rounding: {
      isOn: true,
      of: () => money.value.wipeZero,
      overrulesTyped: rounding.isOn && !sale.value.letOff,
    },
  })

  const paying = usePayments(
    { ...order, amounts },
    {
      lastChoices,
      // What she has in hand neither pays for an exchange nor lessens a refund.
      party: () => ({ id: saleClient.value.val, name: saleClient.value.text }),
      verb: () => verbOf(isDueToShop.value),
      paidVerb: () => verbOf(payOrCharge.value === 1),
      keepsSecond: true,
      staysOpen: () => money.value.staysOpen,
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

  return {
    sale,
    isForAnother,
    moneyBy,
    money,
    amounts,
    paying,
    isDueToShop,
    payOrCharge,
    changeCharge,
  }
}

export type ReturnMoneyParts = ReturnType<typeof useReturnMoney>

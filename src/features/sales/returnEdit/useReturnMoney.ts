import { computed, watch } from 'vue'
import { add } from '@/foundation/core/numbers/exact'
import { showChoice, toastShow } from '@/foundation/platform'
import type { EditedDocument } from '@/domain/documents/editor/types'
import { useAmounts } from '@/domain/documents/editor/useAmounts'
import type { Heading } from '@/domain/documents/editor/useHeading'
import { usePayments } from '@/domain/documents/editor/usePayments'
import { returnMoney } from '@/domain/documents/rules/returnMoney'
import type { SourceMoney } from '@/domain/documents/rules/sourceMoney'
import { companyRounding } from '@/domain/documents/settings'
import { lastReturnChoices as lastChoices } from '../lastOrder'
import type { OrderClient } from '../orderClient/useOrderClient'
import type { OrderPromotions } from '../promotions/useOrderPromotions'
import { isForAnother } from '../rules/leftOfSale'
import type { ReturnOpening } from './opening'

const CONFIRM = 1

const verbOf = (isToShop: boolean) => (isToShop ? '收' : '退')

/** Only the difference between what comes back and what goes in exchange is paid, by either side. */
export function useReturnMoney(
  order: EditedDocument<ReturnOpening> & { heading: Heading },
  { saleClient }: Pick<OrderClient, 'saleClient'>,
  { promotions }: Pick<OrderPromotions, 'promotions'>,
) {
  const { store, header, opening } = order
  const rounding = companyRounding('sale')
  const isElses = (source?: SourceMoney) => isForAnother(source, saleClient.value)
  /** In the user's words, where the sale is another client's than the return. */
  const whoseElse = (source?: SourceMoney) =>
    isElses(source) && source?.partyName ? `的客户是“${source.partyName}”` : ''
  const moneyBy = (source?: SourceMoney, lines = store.lines) =>
    returnMoney({
      lines,
      policy: store.policy,
      source,
      isForAnother: isElses(source),
      pointCash: promotions.value.pointCash,
      header,
      rounding,
    })
  const money = computed(() => moneyBy(header.source))

  // A wipe-zero that was typed for one client would take the place of what is not due to the next.
  watch(
    () => isElses(header.source),
    () => (header.wipeZero = undefined),
  )

  // For another client the return that was copied is only a pattern: her goods are not of its sale.
  const isForFirst = () =>
    saleClient.value.val === opening.saleClient.val &&
    !saleClient.value.text === !opening.saleClient.text
  if (opening.isRepeated) {
    const { sourceSn, source } = header
    const none = { sourceSn: undefined, source: undefined }
    watch(isForFirst, (isFirst) => Object.assign(header, isFirst ? { sourceSn, source } : none))
  }

  const goesBack = computed(() => add(store.sums.totalAmount, promotions.value.pointCash))
  const isDueToShop = computed(() => goesBack.value < 0)
  const payOrCharge = computed(() => header.payOrCharge ?? (isDueToShop.value ? 1 : 0))
  const amounts = useAmounts(order, {
    lastChoices,
    linesAmount: () => Math.abs(goesBack.value),
    rounding: {
      ...rounding,
      // What was let off the sale is no rounding, and takes over from nothing that was typed.
      get overrulesTyped() {
        return money.value.isRounded
      },
    },
    wipeZero: () => money.value.wipeZero,
  })

  const stored = opening.isUnsaved ? undefined : opening.saved
  if (stored && amounts.money(stored.wipeZero) !== amounts.money(amounts.wipeZero.value)) {
    const whose = whoseElse(header.source)
    toastShow(whose ? `原销售单${whose}，请核对客户和金额` : '抹零已按原销售单更新，请核对金额')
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
    whoseElse,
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

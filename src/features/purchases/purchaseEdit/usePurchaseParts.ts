import { less } from '@/foundation/core/numbers/exact'
import { ref, watch } from 'vue'
import { lbMoney } from '@/foundation/core/numbers/money'
import type { SourceNow } from '@/domain/documents/editor/confirmSource'
import { editDocument } from '@/domain/documents/editor/editedDocument'
import { useAmounts } from '@/domain/documents/editor/useAmounts'
import { useHeading } from '@/domain/documents/editor/useHeading'
import { useLineList } from '@/domain/documents/editor/useLineList'
import { usePayments } from '@/domain/documents/editor/usePayments'
import { getTotalAmount } from '@/domain/documents/rules/savedDocuments'
import { companyRounding } from '@/domain/documents/settings'
import { amountPlaces, lineAmount } from '@/domain/lines/rules/lines'
import { goodsAmounts, sharesOfReturn } from '@/domain/documents/rules/returnMoney'
import type { PurchaseDetail, PurchaseOrder } from '../types'
import type { PurchaseEditorKind } from './editorKind'
import { unitSwitchOf } from './unitSwitch'
import type { PurchaseOpening } from './types'
import { useGoodsExtra } from './useGoodsExtra'
import { useOrderSupplier } from './useOrderSupplier'

/** The order with the parts that fill it in. Each builds on those before it. */
export function usePurchaseParts(kind: PurchaseEditorKind, opening: PurchaseOpening) {
  const { lastChoices, document } = kind
  const order = editDocument(kind, opening, 'purchase_edit')
  const { header } = order
  const heading = useHeading(order)
  const party = useOrderSupplier(order, kind)
  const switchUnit = unitSwitchOf(order.store)
  const lines = useLineList(
    { ...order, heading },
    {
      partyId: () => party.supplier.value?.id ?? 0,
      sorting: { isIntroduced: true },
      menuOf: (line, { edit, commonPrice, remark, remove }) => [
        edit,
        switchUnit(line),
        commonPrice,
        remark,
        remove,
      ],
    },
  )
  const amounts = useAmounts(order, { lastChoices, rounding: companyRounding('purchase') })
  const leftUnpaid = ref(opening.neverPaid ?? 0)
  /** It is between the shop and the supplier of the goods alone. */
  const neverPaid = (left = leftUnpaid.value) =>
    party.supplier.value?.id === opening.supplier?.id ? left : 0
  /** Goods from elsewhere are paid out. */
  function staysOpen(left?: number, goods: ReadonlyMap<string, number> = new Map(opening.bought)) {
    const { lines: goesBack, policy } = order.store
    const purchase = { goods, letOff: 0, notInTill: new Map(), open: neverPaid(left) }
    const amounts = goodsAmounts(goesBack, (line) => lineAmount(line, policy))
    return sharesOfReturn(purchase, amounts, { places: amountPlaces(policy) }).notPaidOut
  }
  const paying = usePayments(
    { ...order, heading, amounts },
    {
      lastChoices,
      party: () => ({ id: party.supplier.value?.id ?? 0, name: party.supplier.value?.text ?? '' }),
      verb: () => (document.isReturn ? '退' : '付'),
      staysOpen: () => staysOpen(),
      keepsSetAmount: true,
      isForSupplier: true,
    },
  )

  /** What a draft leaves unpaid of a purchase that was settled then as it is now, was left on purpose. */
  function isSettledAsStored({ alreadyPaid, updateTime, ...order }: PurchaseOrder) {
    const isPaid = alreadyPaid !== undefined && less(getTotalAmount(order), alreadyPaid) === 0
    return isPaid && !!updateTime && updateTime <= (opening.saved?.updateTime ?? 0)
  }

  const moneyNow = (left: number, { order, orderGood }: PurchaseDetail): SourceNow => ({
    due: amounts.totalInvoiceAmount.value,
    staysOpen: staysOpen(
      left,
      goodsAmounts(orderGood, (line) => line.trueAmount),
    ),
    mayPayLess: order.alreadyPaid === undefined || isSettledAsStored(order),
    reason: left > 0 ? `有 ${lbMoney(left)} 未付或由预付款抵扣` : '已付清',
    take: () => (leftUnpaid.value = left),
  })

  const { payments } = paying
  watch(heading.depot, (depot) => lastChoices.remember({ depot }))
  watch(
    () => payments.value[0]?.accountId,
    () => lastChoices.remember({ payments: payments.value }),
  )
  watch(
    () => header.otherAccountItem,
    (otherAccountItem) => lastChoices.remember({ otherAccountItem }),
  )

  const goodsExtra = document.isReturn ? undefined : useGoodsExtra()
  return {
    ...order,
    kind,
    heading,
    party,
    lines,
    amounts,
    neverPaid,
    paying,
    moneyNow,
    goodsExtra,
  }
}

export type PurchaseParts = ReturnType<typeof usePurchaseParts>

/*
 * Assembles the state of an open purchase or return: heading, supplier, lines, amounts and
 * payments, all around one edited document. The order of construction matters, since the line list
 * and the money read the supplier, and the payments read the amounts. For a return, the money
 * still open on its source purchase feeds both the amount wiped off and what stays open. Changes
 * of depot, account and other cost item are remembered as the next defaults.
 */
import { add } from '@/foundation/core/numbers/exact'
import { computed, watch } from 'vue'
import { lbMoney } from '@/foundation/core/numbers/money'
import type { SourceNow } from '@/domain/documents/editor/confirmSource'
import { editDocument } from '@/domain/documents/editor/editedDocument'
import { useAmounts } from '@/domain/documents/editor/useAmounts'
import { useHeading } from '@/domain/documents/editor/useHeading'
import { useLineList } from '@/domain/documents/editor/useLineList'
import { usePayments } from '@/domain/documents/editor/usePayments'
import { companyRounding } from '@/domain/documents/settings'
import { returnMoney } from '@/domain/documents/rules/returnMoney'
import { inAll, type SourceMoney } from '@/domain/documents/rules/sourceMoney'
import type { PurchaseEditorKind } from './editorKind'
import { toastShow } from '@/foundation/platform'
import type { PurchaseMoney } from './moneyOfPurchase'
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
      // Given as a function because the supplier can change while the list is open. 0 stands for
      // none chosen.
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
  const rounding = companyRounding('purchase')
  // Works out the return's money for a given source, so that the same rule serves both the source
  // in the header and one that has just been read again.
  const moneyBy = (source?: SourceMoney) =>
    returnMoney({
      lines: order.store.lines,
      policy: order.store.policy,
      // What stays open is between the shop and the supplier of the goods alone.
      source: source?.partyId === party.supplier.value?.id ? source : undefined,
      header,
      rounding,
    })
  // Follows the header's source, the lines and the supplier, so choosing another supplier drops
  // the source's part at once.
  const money = computed(() => moneyBy(header.source))
  const amounts = useAmounts(order, {
    lastChoices,
    rounding,
    wipeZero: document.isReturn ? () => money.value.wipeZero : undefined,
  })
  // Only a document reopened from its saved state has an earlier amount to compare. A missing one
  // counts as 0, and the user is told when the recalculated amount differs.
  const stored = header.source && !opening.isUnsaved ? opening.saved : undefined
  if (stored && amounts.money(stored.wipeZero ?? 0) !== amounts.money(amounts.wipeZero.value)) {
    toastShow('抹零已按原采购单更新，请核对金额')
  }
  const paying = usePayments(
    { ...order, heading, amounts },
    {
      lastChoices,
      party: () => ({
        id: party.supplier.value?.id ?? 0,
        name: party.supplier.value?.text ?? '',
        // What he holds in advance pays for goods that come, and lessens no refund.
        banlance: document.isReturn ? undefined : party.balance.value,
      }),
      verb: () => (document.isReturn ? '退' : '付'),
      staysOpen: () => money.value.staysOpen,
      keepsSetAmount: true,
      isForSupplier: true,
    },
  )

  // Describes the source purchase as it stands now, for the check before saving. Nothing changes
  // in the order until take is called.
  function moneyNow(read: PurchaseMoney): SourceNow {
    const due = inAll(read.due)
    // What the goods cost beyond what was due is the reduction: goods of 100 with 90 due give 10.
    const letOff = add(inAll(read.goods), -due)
    const facts = [
      read.neverPaid > 0 && `有 ${lbMoney(read.neverPaid)} 未付或由预付款抵扣`,
      letOff > 0 && `有 ${lbMoney(letOff)} 优惠`,
    ]
    return {
      ...moneyBy(read),
      reason: facts.filter(Boolean).join('，') || '已付清',
      wasPaidBy: read.wasPaidBy,
      // Replacing the header's source makes the computed money follow, and with it the wiped
      // amount and what stays open.
      take: () => (header.source = read),
    }
  }

  const { payments } = paying
  // These watches do not run at the start, so the values with which an order opens are not stored
  // as the user's choice.
  watch(heading.depot, (depot) => lastChoices.remember({ depot }))
  watch(
    () => payments.value[0]?.accountId,
    () => lastChoices.remember({ payments: payments.value }),
  )
  watch(
    () => header.otherAccountItem,
    (otherAccountItem) => lastChoices.remember({ otherAccountItem }),
  )

  // Returns have no publishing switches, and the save code takes the missing value as a sign to
  // skip them.
  const goodsExtra = document.isReturn ? undefined : useGoodsExtra()
  return {
    ...order,
    kind,
    heading,
    party,
    lines,
    amounts,
    paying,
    moneyNow,
    goodsExtra,
  }
}

export type PurchaseParts = ReturnType<typeof usePurchaseParts>

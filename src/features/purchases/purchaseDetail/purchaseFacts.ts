/*
 * Turns a purchase order into the label and value rows of its detail screen, one group for the
 * money and one for the header. The account names are looked up separately, since the order holds
 * only ids, and the money rows accept them as an optional addition.
 */
import { getAccountFinder } from '@/domain/accounts/api'
import { knownTotal } from '@/domain/documents/rules/savedDocuments'
import { lbMoney } from '@/foundation/core/numbers/money'
import { DATE_MINUTE, dateFormat } from '@/foundation/core/time/dates'
import type { Detail, WithGaps } from '@/foundation/widgets'
import { deductionText } from '@/domain/documents/deductionText'
import type { PurchaseKind } from '../kinds'
import type { PurchaseOrder } from '../types'

type Names = Partial<Record<'account' | 'accountItem', string>>

/** What the order only gives ids for. */
export async function namesOf({ accountId, otherAccountItemId }: PurchaseOrder): Promise<Names> {
  // One finder resolves both ids; an id without a match leaves its name undefined.
  const { accountOf, accountItemOf } = await getAccountFinder()
  return {
    account: accountOf(accountId)?.name,
    accountItem: accountItemOf(otherAccountItemId)?.name,
  }
}

export function moneyRows(
  { texts }: PurchaseKind,
  order: PurchaseOrder,
  names: Names = {},
): WithGaps<Detail> {
  // Names default to an empty object, so the rows can be drawn before the lookup has answered.
  const { trueTotalAmount, otherCost, wipeZero, alreadyPaid } = order
  const money = true
  /** Where the user is not told. */
  const text = '—'
  // A total of -120 is shown as 120, while an undefined one stays undefined. Cost and rounding
  // rows drop out only at exactly 0, so an unknown value keeps its row. The paid row names the
  // account only if something was paid and the name is known.
  return [
    { label: '商品合计', amount: trueTotalAmount && Math.abs(trueTotalAmount), money, text },
    otherCost !== 0 && { label: names.accountItem || '其他费用', amount: otherCost, money },
    wipeZero !== 0 && { label: '抹零', text: deductionText(wipeZero, money) },
    { label: texts.due, amount: knownTotal(order), money, text, strong: true },
    alreadyPaid && names.account
      ? { label: texts.paid, text: `${names.account} ${lbMoney(alreadyPaid)}` }
      : { label: texts.paid, amount: alreadyPaid, money },
  ]
}

export const headerRows = (order: PurchaseOrder, printCounts: Detail): WithGaps<Detail> => [
  { label: '单号', text: order.purchaseSn },
  { label: '开单时间', text: dateFormat(order.businessTime, DATE_MINUTE) },
  { label: '仓库', text: order.depotName },
  { label: '制单人', text: order.handlerName },
  printCounts,
  { label: '备注', text: order.remark },
]

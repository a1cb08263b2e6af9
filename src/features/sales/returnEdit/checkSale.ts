/*
 * Unless a return is only kept as a draft, its sale is read again and what the return comes to is
 * worked out from that answer. The money and the facts that explain it go to confirmSource, along
 * with a step that brings the return's lines and source up to date. Drafts and returns without a
 * sale pass before anything is read.
 */
import { confirmSource, type SourceNow } from '@/domain/documents/editor/confirmSource'
import type { Check, EditedDocument } from '@/domain/documents/editor/types'
import { inAll } from '@/domain/documents/rules/sourceMoney'
import { add } from '@/foundation/core/numbers/exact'
import { lbMoney } from '@/foundation/core/numbers/money'
import { withSpinner } from '@/foundation/platform'
import { atPricesSold, takenOffSale } from '../rules/orderLines'
import type { OrderDetail } from '../types'
import type { ReturnOpening } from './opening'
import { getSoldBefore, moneyOfSale, type SaleMoney } from './moneyOfSale'
import type { ReturnMoneyParts } from './useReturnMoney'

/** What the return comes to by its sale as that is now, and what of that decides it, in the user's words. */
function moneyNow(
  { store, header, whoseElse, moneyBy }: EditedDocument & ReturnMoneyParts,
  read: SaleMoney,
  { orderGood }: OrderDetail,
): SourceNow {
  const takenOff = takenOffSale(store.lines, orderGood)
  const lines = atPricesSold(store.lines, orderGood, store.policy)
  // Changed lines are found by identity and place, so atPricesSold has to keep the order of the
  // lines and hand back the same object where nothing changes.
  const cheaper = lines.filter((line, place) => line !== store.lines[place])
  // Goods gone from the sale are named on their own, so a replaced line of theirs does not count
  // as cheaper.
  const isCheaper = cheaper.some((line) => takenOff.every((own) => own.goodsSn !== line.goodsSn))
  const due = inAll(read.due)
  const refunded = inAll(read.refunded ?? {})
  // Goods of 100.00 of which 80.00 is due give 20.00 let off.
  const letOff = add(inAll(read.goods), -due)
  const facts = [
    whoseElse(read),
    takenOff.length > 0 && `已没有${takenOff.map((line) => `“${line.name}”`).join('')}`,
    isCheaper && '售价低于本单',
    read.neverPaid > 0 && `有 ${lbMoney(read.neverPaid)} 未收或由余额抵扣`,
    refunded > 0 && `${read.isDoubtful ? '可能' : ''}有 ${lbMoney(refunded)} 已在线退款`,
    letOff > 0 && `有 ${lbMoney(letOff)} 优惠`,
  ]
  return {
    ...moneyBy(read, lines),
    reason: facts.filter(Boolean).join('，') || '已收清',
    wasPaidBy: read.wasPaidBy,
    isDoubtful: read.isDoubtful || takenOff.length > 0,
    // Only the replaced lines are loaded, and the header then holds the very reading that their
    // prices came from.
    take() {
      cheaper.forEach((line) => store.loadOver(line))
      header.source = read
    },
  }
}

/** The sale may be another by now than when the return was begun. */
export const checkSale =
  (order: EditedDocument<ReturnOpening> & ReturnMoneyParts): Check =>
  async ({ isDraft }) => {
    const { sourceSn } = order.header
    if (isDraft || !sourceSn) return true
    return confirmSource(order, {
      name: '销售单',
      found: await withSpinner(getSoldBefore(sourceSn)),
      moneyBy: async (sale) => moneyNow(order, await moneyOfSale(sourceSn, sale), sale),
    })
  }

import { less } from '@/foundation/core/numbers/exact'
import { shallowRef } from 'vue'
import { goodsAmounts, sharesOfReturn } from '@/domain/documents/rules/returnMoney'
import { amountPlaces, lineAmount } from '@/domain/lines/rules/lines'
import { type OrderTotals, orderTotals } from '@/domain/documents/rules/totals'
import { companyRounding } from '@/domain/documents/settings'
import { isReturned } from '../rules/exchange'
import { neverDueFor } from '../rules/refund'
import type { ReturnOpening } from './opening'
import type { SaleOfReturn } from './settledSale'

export const NO_SALE: SaleOfReturn = {
  goods: new Map(),
  letOff: 0,
  notInTill: new Map(),
  open: 0,
  clientId: 0,
}

/**
 * What a return takes over of its sale's money, by the goods that it has at the moment. The share of
 * what was let off is its wipe-zero: it comes off what is paid back, and is added where she pays for
 * other goods. Where there is none, the company's own counts.
 */
export function moneyOfSale(
  { store, header, settled, saleClient }: ReturnOpening,
  /** What the sale's client owes or has in hand for it is nothing to another one. */
  { isDueToShop, isOfAnother }: { isDueToShop(): boolean; isOfAnother(soldTo: number): boolean },
) {
  const company = companyRounding('sale')
  const comesBack = (lines = store.lines) =>
    goodsAmounts(lines.filter(isReturned), (line) => lineAmount(line, store.policy))

  /** A draft that does not name its sale was stored with the share of the goods that it had. */
  function storedShare(): SaleOfReturn {
    const { otherCost } = header
    const wipeZero = header.wipeZero?.amount ?? 0
    const totals = orderTotals(Math.abs(store.sums.totalAmount), { otherCost })
    const isCompanys = company.isOn && company.of(totals) === wipeZero
    const letOff = isDueToShop() ? -wipeZero : wipeZero
    return {
      goods: comesBack(),
      letOff: isCompanys ? 0 : letOff,
      notInTill: new Map(),
      open: 0,
      clientId: saleClient.val,
    }
  }

  const sale = shallowRef(settled ?? storedShare())
  const termsFor = ({ clientId }: SaleOfReturn) => ({
    isAnonymous: isOfAnother(clientId),
    places: amountPlaces(store.policy),
  })
  const shares = (of = sale.value, lines = store.lines) =>
    sharesOfReturn(of, comesBack(lines), termsFor(of))

  /** Missing where nothing of the sale was let off. An amount below 0 is due to the shop instead. */
  function sharedWipeZero(beforeWipeZero: number, of = sale.value, lines = store.lines) {
    if (neverDueFor(of, termsFor(of)) === 0) return undefined
    const { letOff } = shares(of, lines)
    return isDueToShop() || beforeWipeZero < 0 ? -letOff : Math.min(letOff, beforeWipeZero)
  }
  const wipeZeroOf = (totals: OrderTotals) =>
    sharedWipeZero(totals.beforeWipeZero) ?? (company.isOn ? company.of(totals) : 0)
  const mayHaveShare = neverDueFor(sale.value, { isAnonymous: true }) !== 0
  return {
    /** As it is by now, where that is not what the return was opened with. */
    sale,
    shares,
    sharedWipeZero,
    rounding: { isOn: true, of: wipeZeroOf, overrulesTyped: company.isOn && !mayHaveShare },
    mayHaveShare,
    /** What was let off, and is more than a difference that is paid back to her. */
    beyond: (difference: number) => (isDueToShop() ? 0 : less(shares().letOff, difference)),
    notPaidOut: () => shares().notPaidOut,
  }
}

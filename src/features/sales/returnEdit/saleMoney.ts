import { amountPlaces, lineAmount } from '@/domain/lines/rules/lines'
import { type OrderTotals, orderTotals, restToPay } from '@/domain/documents/rules/totals'
import { isReturned } from '../rules/exchange'
import { goodsAmounts, neverDueFor, type SettledSale, sharesOfReturn } from '../rules/refund'
import { saleAutoWipeZero } from '../settings'
import type { ReturnOpening } from './opening'

/**
 * What a return takes over of its sale's money, by the goods that it has at the moment. The share of
 * what was let off is its wipe-zero: it comes off what is paid back, and is added where she pays for
 * other goods. Where there is none, the company's own counts.
 */
export function moneyOfSale(
  { store, header, settled, clientFacts }: ReturnOpening,
  { isDueToShop, isAnonymous }: { isDueToShop(): boolean; isAnonymous(): boolean },
) {
  const company = saleAutoWipeZero()
  const comesBack = () =>
    goodsAmounts(store.lines.filter(isReturned), (line) => lineAmount(line, store.policy))

  /** A draft that does not name its sale was stored with the share of the goods that it had. */
  function storedShare(): SettledSale {
    const { wipeZero = 0, otherCost } = header
    const totals = orderTotals(Math.abs(store.sums.totalAmount), { otherCost })
    const isCompanys = company?.(totals) === wipeZero
    const letOff = isDueToShop() ? -wipeZero : wipeZero
    return {
      goods: comesBack(),
      letOff: isCompanys ? 0 : letOff,
      notInTill: new Map(),
      open: 0,
    }
  }

  const sale = settled ?? storedShare()
  const terms = () => ({
    owed: clientFacts.banlance,
    isAnonymous: isAnonymous(),
    places: amountPlaces(store.policy),
  })
  const shares = () => sharesOfReturn(sale, comesBack(), terms())

  function wipeZeroOf(totals: OrderTotals) {
    if (neverDueFor(sale, terms()) === 0) return company?.(totals) ?? 0
    const { letOff } = shares()
    return isDueToShop() ? -letOff : Math.min(letOff, totals.beforeWipeZero)
  }
  const mayHaveShare = neverDueFor(sale, { isAnonymous: true }) !== 0
  return {
    autoWipeZero: mayHaveShare ? wipeZeroOf : company,
    keepsTypedWipeZero: mayHaveShare,
    /** What was let off, and is more than a difference that is paid back to her. */
    beyond: (difference: number) => (isDueToShop() ? 0 : restToPay(shares().letOff, difference)),
    notPaidOut: () => shares().notPaidOut,
  }
}

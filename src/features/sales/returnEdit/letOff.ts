import { amountPlaces, lineAmount } from '@/domain/lines/rules/lines'
import { type OrderTotals, orderTotals, restToPay } from '@/domain/documents/rules/totals'
import { isReturned } from '../rules/exchange'
import { goodsAmounts, letOffShare } from '../rules/refund'
import { saleAutoWipeZero } from '../settings'
import type { ReturnOpening } from './opening'

/**
 * The wipe-zero that a return starts with. Where something was let off the sale, that is the share of
 * it: it comes off what is paid back, and is added where she pays for other goods. Else it is the
 * company's own.
 */
export function wipeZeroOfReturn(
  { store, header, settled }: ReturnOpening,
  isDueToShop: () => boolean,
) {
  const company = saleAutoWipeZero()
  const comesBack = () =>
    goodsAmounts(store.lines.filter(isReturned), (line) => lineAmount(line, store.policy))

  /** A draft does not name its sale, but was stored with the share of the goods that it had. */
  function storedShare() {
    const { wipeZero = 0, otherCost } = header
    const totals = orderTotals(Math.abs(store.sums.totalAmount), { otherCost })
    const isCompanys = company?.(totals) === wipeZero
    const letOff = isDueToShop() ? -wipeZero : wipeZero
    return { goods: comesBack(), letOff: isCompanys ? 0 : letOff }
  }

  const sale = settled ?? storedShare()
  const isShare = sale.letOff !== 0
  const share = () => letOffShare(sale, comesBack(), amountPlaces(store.policy))
  const ofSale = ({ beforeWipeZero }: OrderTotals) =>
    isDueToShop() ? -share() : Math.min(share(), beforeWipeZero)
  return {
    autoWipeZero: isShare ? ofSale : company,
    keepsTypedWipeZero: isShare,
    /** What of it a difference that is paid back to her is too small for. */
    beyond: (difference: number) =>
      isShare && !isDueToShop() ? restToPay(share(), difference) : 0,
  }
}

/** What the money of a return comes to by its sale or purchase as that stands now. */
interface MoneyNow {
  /** Below 0 it is due to the shop, which was to pay. */
  due: number
  /** What may be paid back of it. */
  most: number
  /** What is paid back by itself. Missing where it is not known, or the user has set another amount. */
  usual?: number
}

interface ReturnMoney {
  /** Goods that are given in exchange may cost her more than those that come back. */
  isDueToShop?: boolean
  due: number
  paidBack: number
}

/**
 * The amount of a return that its sale or purchase does not bear out any more, if there is one. What is
 * given or left out on purpose is none: more paid back than is due, less due than could be, or an exchange
 * that is not paid at once.
 */
export function differingAmount({ isDueToShop, due, paidBack }: ReturnMoney, now: MoneyNow) {
  const { most, usual = 0 } = now
  if (isDueToShop) {
    return due < now.due ? { name: '应收金额', is: due, shouldBe: now.due } : undefined
  }
  if (now.due < 0) return { name: '应退金额', is: due, shouldBe: now.due }
  if (Math.min(paidBack, due) > most) return { name: '实退', is: paidBack, shouldBe: most }
  if (paidBack < usual) return { name: '实退', is: paidBack, shouldBe: usual }
  return due > now.due ? { name: '应退金额', is: due, shouldBe: now.due } : undefined
}

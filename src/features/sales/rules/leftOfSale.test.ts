/*
 * Follows the money of a sale into its returns, with leftOfSale feeding returnMoney. The helpers
 * build on each other: leftOf makes a sale and what has become of it, moneyOf uses that as the
 * source of a return, and startOf keeps three of the resulting amounts for the large table. The
 * second table replays the returns of a sale one after another, carrying the balance and the
 * earlier returns along, and expects the totals of a single return. The last table takes its
 * source from saleOfDraft instead, where only a stored draft tells what was paid out.
 */
import { expect, it } from 'vitest'
import { type CombinedPay, newPayment } from '@/domain/documents/rules/payments'
import { returnMoney } from '@/domain/documents/rules/returnMoney'
import type { EarlierReturn } from '@/domain/documents/rules/sourceMoney'
import { SAMPLE_POLICY, sampleLine } from '@/domain/lines/rules/sampleGoods'
import { GOODS_TRADE_TYPE, type OrderLine } from '@/domain/lines/rules/types'
import { BALANCE_ACCOUNT } from '@/domain/documents/rules/payWays'
import { add } from '@/foundation/core/numbers/exact'
import { isReturned } from './exchange'
import { leftOfSale, saleOfDraft, type SinceSale } from './leftOfSale'

interface SoldBefore {
  /** Goods A. */
  goods: number
  /** Goods B, which a refund was not for. */
  beside?: number
  /**
   * Becomes couponPromotionAmount, which comes off the goods before points, small change and
   * discount are spread over what remains.
   */
  coupon?: number
  points?: number
  /**
   * Below 0 the sale was rounded up: 9.99 less -0.01 makes 10.
   */
  wipeZero?: number
  /** Still open on it. */
  open?: number
  /**
   * Becomes a payment from BALANCE_ACCOUNT, so what it covered stays open in a return and is not
   * paid out.
   */
  fromBalance?: number
  /** Let off by a receipt. */
  discount?: number
  /** Given back online since. */
  refunded?: number
  /** What came back with that. */
  refundedBack?: number
  /** Its return names nobody, or another client. */
  isAnonymous?: boolean
}

/**
 * Where owed is left out, neverPaidOf takes what is open on the sale as her balance. Where before
 * is left out, it takes that balance less what the balance paid for this sale.
 */
interface Return {
  /** What she owes in all, where that is not what is open. */
  owed?: number
  /** The same before the sale. Below 0 she had money in hand. */
  before?: number
  /** Of goods A. */
  comesBack: number
  /** Of goods B. Unless the sale had them, they were bought at another time. */
  othersComeBack?: number
  /** Of goods A, with what that has left to her credit. */
  earlier?: { comesBack: number; notPaidOut: number }
}

const fromBalance = (amount: number): CombinedPay => ({
  ...newPayment(undefined),
  accountName: BALANCE_ACCOUNT,
  amount,
})

/**
 * The fields of since are spread last, so a caller's returns replace the empty list given here,
 * and its refunds or discount would replace those of the sale.
 */
function leftOf(
  { goods, beside = 0, refunded = 0, ...sale }: SoldBefore,
  since: Partial<SinceSale>,
) {
  const order = {
    couponPromotionAmount: sale.coupon ?? 0,
    promotionAmount: sale.points ?? 0,
    wipeZero: sale.wipeZero ?? 0,
    receiptRemain: sale.open ?? 0,
  }
  // Goods B is cut off again below when the sale had none. A return of B then meets a sale that
  // does not know these goods, and they count as bought elsewhere.
  const orderGood = [
    { goodsSn: 'A', trueAmount: goods },
    { goodsSn: 'B', trueAmount: beside },
  ]
  const saleCombinedPays = [fromBalance(sale.fromBalance ?? 0)]
  // There is one refund in the list even when nothing was refunded; an amount of 0 takes nothing
  // out. Its goods stay undefined, which means the whole sale, unless goods B were sold beside or
  // the refund brought goods back. An earlier return with the same goods as a returned refund is
  // treated as one with it, so its money is not counted twice.
  const refunds = [
    {
      amount: refunded,
      goods: sale.refundedBack || beside ? { A: sale.refundedBack ?? goods } : undefined,
      isReturned: !!sale.refundedBack,
    },
  ]
  return leftOfSale(
    { order, orderGood: orderGood.slice(0, beside ? 2 : 1), saleCombinedPays },
    { returns: [], refunds, discount: sale.discount, ...since },
  )
}

const earlierReturn = (comesBack: number, notPaidOut: number, letOff = 0): EarlierReturn => ({
  goesBack: { A: comesBack },
  notPaidOut,
  letOff,
})

function moneyOf(
  { isAnonymous, ...sale }: SoldBefore,
  { comesBack, othersComeBack = 0 }: Return,
  since: Partial<SinceSale>,
) {
  // Goods that do not come back still get a line, at price 0, which adds nothing to the money.
  const lines = Object.entries({ A: comesBack, B: othersComeBack }).map(([goodsSn, truePrice]) =>
    sampleLine({ goodsSn, truePrice }),
  )
  // Rounding is off, so the amounts in the tables are exact to the cent and show no small change
  // of the return itself.
  return returnMoney({
    lines,
    policy: SAMPLE_POLICY,
    source: leftOf(sale, since),
    isForAnother: isAnonymous,
    header: { otherCost: 0 },
    rounding: { isOn: false, of: () => 0 },
  })
}

/** 应退, 实退 and 本单未退. */
function startOf(sale: SoldBefore, goods: Return) {
  // A missing owed or before is passed on as undefined, which still lets the defaults in
  // neverPaidOf apply.
  const { owed: balance, before: balanceBefore, earlier } = goods
  const returns = earlier ? [earlierReturn(earlier.comesBack, earlier.notPaidOut)] : []
  const { due, staysOpen, paidOut } = moneyOf(sale, goods, { balance, balanceBefore, returns })
  // In the table the second and third amounts add up to the first: what is due is either paid out
  // or stays open.
  return [due, paidOut, staysOpen] as const
}

it.each<[string, SoldBefore, Return, ReturnType<typeof startOf>]>([
  ['all was paid', { goods: 58 }, { comesBack: 58 }, [58, 58, 0]],
  // What was let off is not due.
  ['small change was let off', { goods: 25.4, wipeZero: 0.4 }, { comesBack: 25.4 }, [25, 25, 0]],
  ['points paid a part', { goods: 81.7, points: 31 }, { comesBack: 81.7 }, [50.7, 50.7, 0]],
  ['half has half of the coupon', { goods: 80, coupon: 10 }, { comesBack: 40 }, [35, 35, 0]],
  ['a receipt let off a part', { goods: 89, discount: 20 }, { comesBack: 89 }, [69, 69, 0]],
  // What is owed lowers the debt.
  ['nothing was paid', { goods: 240, open: 240 }, { comesBack: 24 }, [24, 0, 24]],
  ['a part is owed', { goods: 100, open: 40 }, { comesBack: 100 }, [100, 60, 40]],
  ['less comes back than is owed', { goods: 100, open: 40 }, { comesBack: 30 }, [30, 0, 30]],
  ['more comes back than is owed', { goods: 100, open: 40 }, { comesBack: 50 }, [50, 10, 40]],
  [
    'an earlier return has lowered the debt',
    { goods: 100, open: 40 },
    { comesBack: 70, owed: 10 },
    [70, 60, 10],
  ],
  [
    'so has one of a client who owes more elsewhere',
    { goods: 100, open: 40 },
    { comesBack: 50, owed: 200, earlier: { comesBack: 50, notPaidOut: 40 } },
    [50, 50, 0],
  ],
  [
    'it has lowered the debt in part, and the rest was from her balance',
    { goods: 100, open: 40, fromBalance: 20 },
    { comesBack: 70, owed: 200, earlier: { comesBack: 30, notPaidOut: 30 } },
    [70, 40, 30],
  ],
  ['more was paid than due', { goods: 58, open: -442 }, { comesBack: 58 }, [58, 58, 0]],
  [
    'a receipt that named no order has paid a part of it',
    { goods: 89, open: 89 },
    { comesBack: 89, owed: 30 },
    [89, 59, 30],
  ],
  // What her balance paid goes back there.
  [
    'she holds an advance that covered it',
    { goods: 89, open: 89 },
    { comesBack: 30, owed: -340 },
    [30, 0, 30],
  ],
  [
    'she rounded up what she paid',
    { goods: 89, open: 89 },
    { comesBack: 30, before: 0, owed: -1 },
    [30, 30, 0],
  ],
  ['her balance paid', { goods: 26, fromBalance: 26 }, { comesBack: 26 }, [26, 0, 26]],
  ['it paid one half', { goods: 37.8, fromBalance: 18.9 }, { comesBack: 18.9 }, [18.9, 0, 18.9]],
  [
    'money, balance and debt',
    { goods: 100, open: 20, fromBalance: 20 },
    { comesBack: 100 },
    [100, 60, 40],
  ],
  // What went back online is not paid again.
  ['she was refunded', { goods: 53.5, refunded: 53.5 }, { comesBack: 20 }, [20, 0, 20]],
  ['so was the freight', { goods: 53.5, refunded: 61.5 }, { comesBack: 53.5 }, [53.5, 0, 53.5]],
  [
    'more was paid at the till',
    { goods: 73.5, refunded: 59.5 },
    { comesBack: 49.1 },
    [49.1, 9.35, 39.75],
  ],
  [
    'who is no client was refunded',
    { goods: 13, refunded: 13, isAnonymous: true },
    { comesBack: 13 },
    [0, 0, 0],
  ],
  // A refund was for the goods of its shop order alone.
  [
    'what was sold beside the refunded goods comes back',
    { goods: 53.5, refunded: 59.5, beside: 20 },
    { comesBack: 0, othersComeBack: 20 },
    [20, 20, 0],
  ],
  [
    'the refunded goods themselves come back',
    { goods: 53.5, refunded: 59.5, beside: 20 },
    { comesBack: 53.5 },
    [53.5, 0, 53.5],
  ],
  [
    'who is no client has paid for the others',
    { goods: 13, refunded: 13, beside: 20, isAnonymous: true },
    { comesBack: 13, othersComeBack: 10 },
    [10, 10, 0],
  ],
  [
    'her balance has paid for the others',
    { goods: 50, refunded: 50, beside: 50, fromBalance: 50 },
    { comesBack: 0, othersComeBack: 50 },
    [50, 0, 50],
  ],
  [
    'the refunded goods had become dearer before they were sold',
    { goods: 60, refunded: 50, beside: 20 },
    { comesBack: 30 },
    [30, 5, 25],
  ],
  [
    'another client than the one who owes a part',
    { goods: 100, open: 40, isAnonymous: true },
    { comesBack: 50 },
    [30, 30, 0],
  ],
  // What came back with its refund leaves the same goods of another shop order alone.
  [
    'one of two merged orders was returned, and the other comes back',
    { goods: 826.6, refunded: 378.8, refundedBack: 378.8 },
    { comesBack: 447.8, earlier: { comesBack: 378.8, notPaidOut: 0 } },
    [447.8, 447.8, 0],
  ],
  [
    'what was returned comes back again',
    { goods: 826.6, refunded: 378.8, refundedBack: 378.8 },
    { comesBack: 826.6, earlier: { comesBack: 378.8, notPaidOut: 0 } },
    [826.6, 826.6, 0],
  ],
  [
    'its return was revoked',
    { goods: 826.6, refunded: 378.8, refundedBack: 378.8 },
    { comesBack: 378.8 },
    [378.8, 205.21, 173.59],
  ],
  [
    'it was refunded before it came back, and the other is owed',
    { goods: 826.6, refunded: 378.8, refundedBack: 378.8, open: 447.8 },
    { comesBack: 447.8, earlier: { comesBack: 378.8, notPaidOut: 378.8 } },
    [447.8, 0, 447.8],
  ],
  // Goods from elsewhere are paid out.
  [
    'a coupon is not theirs',
    { goods: 143, coupon: 50 },
    { comesBack: 35.92, othersComeBack: 98.88 },
    [122.24, 122.24, 0],
  ],
  [
    'nor is the balance that paid',
    { goods: 26, fromBalance: 26 },
    { comesBack: 26, othersComeBack: 102.4 },
    [128.4, 102.4, 26],
  ],
  [
    'nor a refund',
    { goods: 59.5, refunded: 59.5 },
    { comesBack: 0, othersComeBack: 102.4 },
    [102.4, 102.4, 0],
  ],
  [
    'more of the same goods than the sale had',
    { goods: 40, coupon: 10, open: 30 },
    { comesBack: 100 },
    [90, 60, 30],
  ],
])('%s', (_, sale, goods, starts) => {
  expect(startOf(sale, goods)).toEqual(starts)
})

// Splitting a return must neither gain nor lose a cent, whichever way the sale was settled.
it.each<[string, SoldBefore]>([
  ['let off', { goods: 81.7, coupon: 10, points: 3.33 }],
  ['owed', { goods: 50.8, open: 6.5 }],
  ['paid from her balance', { goods: 130, fromBalance: 77.5 }],
  ['refunded online', { goods: 73.5, refunded: 59.5 }],
  ['rounded up', { goods: 9.99, wipeZero: -0.01 }],
  [
    'let off, owed, paid from her balance and refunded',
    { goods: 100, coupon: 7, open: 11, fromBalance: 13, refunded: 31 },
  ],
])('several returns of a sale that was partly %s give back what one does', (_, sale) => {
  const atOnce = moneyOf(sale, { comesBack: sale.goods }, {})
  // The shares add up to less than 1 on purpose: what is left of the goods comes back in one last
  // return.
  const splits = [[0.5], [0.01, 0.02], [0.9, 0.05], [0.33, 0.33, 0.2], Array<number>(9).fill(0.1)]
  for (const split of splits) {
    const parts = split.map((part) => Math.round(sale.goods * part * 100) / 100)
    const returns: EarlierReturn[] = []
    let [due, paidOut, balance] = [0, 0, sale.open ?? 0]
    // The last return is the goods less the rounded parts, so the sum is exact. For 130 and the
    // shares 0.33, 0.33 and 0.2 the parts are 42.9, 42.9 and 26, and 18.2 remains.
    for (const comesBack of [...parts, add(sale.goods, ...parts.map((part) => -part))]) {
      // The balance falls by what stayed open, while neverPaidOf adds the same amounts back from
      // the earlier returns. Their sum thus remains what was open at first: with 6.5 open, a
      // return that uses up all of it leaves a balance of 0, and 0 + 6.5 is 6.5 again. Carrying
      // only one of the two along would make the debt look paid.
      const money = moneyOf(
        sale,
        { comesBack },
        { balance, balanceBefore: 0, returns: [...returns] },
      )
      returns.push(earlierReturn(comesBack, money.staysOpen, money.wipeZero))
      due = add(due, money.due)
      paidOut = add(paidOut, money.paidOut)
      balance = add(balance, -money.staysOpen)
    }
    expect({ due, paidOut }).toEqual({ due: atOnce.due, paidOut: atOnce.paidOut })
  }
})

it('a coupon comes off the goods that it was for, and no more than they came to', () => {
  const sale = { goods: 128, beside: 176, coupon: 50 }
  expect(leftOf(sale, { couponGoods: ['B'] }).due).toEqual({ A: 128, B: 126 })
  expect(leftOf({ goods: 6.5, coupon: 20 }, {}).due).toEqual({ A: 0 })
})

/**
 * The draft had goods A for 100 coming back. These fields tell how that was settled.
 */
interface StoredReturn {
  paidOut: number
  letOff?: number
  exchange?: number
  /** What comes back now in place of goods A. */
  instead?: string
}

// The numbers are what comes back now and what must stay open. A draft that paid out 60 vouches
// for 60 only: 300 leaves 240 open. For 70 of the same goods the 40 that it had not paid stays
// open, while 70 of other goods leaves 70 - 60 = 10. With 80 paid and 20 let off, 300 leaves 200.
// Where all was paid, or the exchange cost her more than came back, saleOfDraft gives no source
// and nothing stays open.
it.each<[string, StoredReturn, number, number]>([
  ['that paid out a part and has grown', { paidOut: 60 }, 300, 240],
  ['that paid out a part and has shrunk', { paidOut: 60 }, 70, 40],
  ['that paid out a part, and brings other goods now', { paidOut: 60, instead: 'B' }, 70, 10],
  ['that paid out all', { paidOut: 100 }, 300, 0],
  ['of which a part was let off', { paidOut: 80, letOff: 20 }, 300, 200],
  ['with money received instead', { paidOut: 0 }, 100, 100],
  ['that she paid for', { paidOut: 0, exchange: 200 }, 100, 0],
])('of a draft of 100 %s, what may not have been paid for stays open', (_, draft, now, open) => {
  const { paidOut, letOff: amount = 0, exchange = 0, instead: goodsSn = 'A' } = draft
  // The sign makes returned goods count for the client and exchange goods against her, so 100 back
  // and 200 in exchange come to -100.
  const terms = {
    policy: { ...SAMPLE_POLICY, signOf: (line: OrderLine) => (isReturned(line) ? 1 : -1) },
    header: { otherCost: 0 },
    rounding: { isOn: false, of: () => 0 },
  }
  const back = (truePrice: number) => sampleLine({ truePrice, type: GOODS_TRADE_TYPE.REJECT })
  const lines = [back(100), sampleLine({ truePrice: exchange })]
  // The amount let off stands in the draft's header only. saleOfDraft finds it by computing the
  // draft again without it; the changed return below uses the plain header.
  const header = { otherCost: 0, wipeZero: { amount, by: 'user' } as const }
  const source = saleOfDraft({ ...terms, header, lines }, paidOut)
  const changed = [{ ...back(now), goodsSn }]
  expect(returnMoney({ ...terms, lines: changed, source }).staysOpen).toBe(open)
})

/*
 * Checks how a document's payments follow the amount due and the party, and how the user's own
 * entries change them. The first table opens a Paying with openPaying, feeds it to followCharge
 * once for each new charge, and compares the outcome as one string. What was entered travels
 * inside the returned Paying, so a step has to receive the result of the one before. The later
 * tables give plain numbers to the helpers for refunds, for money in hand, and for the check of a
 * sold document.
 */
import { describe, expect, it } from 'vitest'
import {
  type Charge,
  checkPaidWhenSold,
  enterPaying,
  followCharge,
  notInHand,
  openPaying,
  type Party,
  payInFull,
  type PayPlan,
  takenBack,
  withoutSecond,
  withPayments,
} from './paying'
import { type CombinedPay, newPayment, totalPaid } from './payments'

const account = (id: number, name: string) => ({
  id,
  name,
  storeId: 0,
  accountType: 1,
  status: 1,
  showOrder: 0,
})
const CASH = account(1, '现金')
const WECHAT = account(2, '微信')
const BALANCE = account(3, '余额支付')

/**
 * The type stays 'cash' from newPayment, also for WECHAT and BALANCE, and there is no tradeStatus.
 * So none of these counts as collected, and its amount is free to change.
 */
const pay = (from: typeof CASH, amount: number): CombinedPay => ({ ...newPayment(from), amount })
/**
 * mayBePrepaid makes staysAsIs true, so payByFirst and payDifference pass over this amount as they
 * would over a collected scan.
 */
const prepaid = (from: typeof CASH, amount: number): CombinedPay => ({
  ...pay(from, amount),
  mayBePrepaid: true,
})
/**
 * Payments of 0 are kept in the text, so a test also notices when a second payment vanishes
 * instead of being emptied.
 */
const texts = (payments: readonly CombinedPay[]) =>
  payments.map(({ accountName, amount }) => `${accountName} ${amount}`).join(' + ')

const ANNA: Party = { id: 5, name: 'Anna', banlance: 0 }
/**
 * Below 0 means that 20 is held for BEN, so of 40 due only 20 is left to pay in cash.
 */
const BEN: Party = { id: 6, name: 'Ben', banlance: -20 }
/**
 * The empty name is what makes a party anonymous to followCharge. An id of 0 does not, since a
 * named party has it too until she is on file.
 */
const NOBODY: Party = { id: 0, name: '' }

const USUAL: PayPlan = { follows: 'usual' }
const CHOSEN: PayPlan = { follows: 'chosen' }
const SOLD: PayPlan = { follows: 'sold' }

/**
 * ANNA is the default party, with nothing held for her. CASH is the account that replaces a former
 * client's balance, which is why such rows end with '现金'.
 */
const charge = (toPay: number, party = ANNA, rest: Partial<Charge> = {}): Charge => ({
  toPay,
  party,
  zeroPaid: false,
  moneyAccount: CASH,
  ...rest,
})

interface Case {
  /** What the document is, and what happens to it. */
  name: string
  plan: PayPlan
  /**
   * With it the stored amounts are taken untouched, and the choice becomes 'stored' even where
   * they equal what is due, so they do not grow with the document as a purchase paid in full does.
   */
  hasCome?: boolean
  /** What it is opened with, due from Anna. */
  paid: CombinedPay[]
  due: number
  /** What it comes to one after the other, and to whom it then belongs. */
  then: [number, Party?][]
  ends: string
}

describe('what a document does to its payments', () => {
  // Sold rows are worked out from what was entered, not from the step before. With 60 + 40
  // entered, 30 due gives 0 + 30. At 150 both are whole again, for 100 is no more than is due, and
  // at 100 they still are.
  it.each<Case>([
    {
      name: 'a draft is paid in full again once it comes to more',
      plan: USUAL,
      paid: [pay(CASH, 30)],
      due: 40,
      then: [[50]],
      ends: '现金 50',
    },
    {
      name: 'a draft that gets another client is less what that one has in hand',
      plan: USUAL,
      paid: [pay(CASH, 40)],
      due: 40,
      then: [[40, BEN]],
      ends: '现金 20',
    },
    {
      name: "a draft's next client does not pay from the former one's balance, who comes back as new",
      plan: USUAL,
      paid: [pay(BALANCE, 40)],
      due: 40,
      then: [[40, BEN], [40]],
      ends: '现金 40',
    },
    {
      name: "a buyer's money stays as it came, each payment in its account",
      plan: CHOSEN,
      hasCome: true,
      paid: [prepaid(WECHAT, 34), prepaid(CASH, 10)],
      due: 44,
      then: [[25.1], [60], [60, BEN]],
      ends: '微信 34 + 现金 10',
    },
    {
      name: "no more is taken from a buyer's balance than the order comes to",
      plan: CHOSEN,
      hasCome: true,
      paid: [prepaid(BALANCE, 44.3)],
      due: 44.3,
      then: [[25.4]],
      ends: '余额支付 25.4',
    },
    {
      name: "a buyer's balance pays again for what is added back",
      plan: CHOSEN,
      hasCome: true,
      paid: [prepaid(WECHAT, 34), prepaid(BALANCE, 10)],
      due: 44,
      then: [[25.1], [60]],
      ends: '微信 34 + 余额支付 10',
    },
    {
      name: "a buyer's money stays also when her order is corrected once it was sold",
      plan: SOLD,
      paid: [prepaid(WECHAT, 59.5), pay(CASH, 5)],
      due: 64.5,
      then: [[47]],
      ends: '微信 59.5 + 现金 0',
    },
    {
      name: "a buyer's balance pays for nobody else",
      plan: CHOSEN,
      hasCome: true,
      paid: [prepaid(WECHAT, 34), prepaid(BALANCE, 10)],
      due: 44,
      then: [[44, BEN]],
      ends: '微信 34 + 现金 0',
    },
    {
      name: 'nobody pays for an order on delivery by changing it',
      plan: CHOSEN,
      hasCome: true,
      paid: [pay(WECHAT, 0)],
      due: 49.3,
      then: [[60]],
      ends: '微信 0',
    },
    {
      name: 'an amount set for a purchase stays',
      plan: CHOSEN,
      paid: [pay(CASH, 30)],
      due: 40,
      then: [[50]],
      ends: '现金 30',
    },
    {
      name: 'a purchase that was paid in full stays so',
      plan: CHOSEN,
      paid: [pay(CASH, 40)],
      due: 40,
      then: [[50]],
      ends: '现金 50',
    },
    {
      name: 'a sold sale that comes to more owes the rest',
      plan: SOLD,
      paid: [pay(CASH, 40)],
      due: 40,
      then: [[50]],
      ends: '现金 40',
    },
    {
      name: 'a sold sale that comes to less takes it off the first payment, and back again',
      plan: SOLD,
      paid: [pay(CASH, 60), pay(WECHAT, 40)],
      due: 100,
      then: [[70]],
      ends: '现金 30 + 微信 40',
    },
    {
      name: 'a sold sale that comes to less gives her balance back before any money',
      plan: SOLD,
      paid: [pay(CASH, 64), pay(BALANCE, 50)],
      due: 114,
      then: [[74]],
      ends: '现金 64 + 余额支付 10',
    },
    {
      name: 'a sold sale ends where it began',
      plan: SOLD,
      paid: [pay(CASH, 60), pay(WECHAT, 40)],
      due: 100,
      then: [[30], [150], [100]],
      ends: '现金 60 + 微信 40',
    },
    {
      name: 'what was paid beyond a sale stays, whatever it now comes to',
      plan: SOLD,
      paid: [pay(CASH, 500)],
      due: 58,
      then: [[60], [20]],
      ends: '现金 500',
    },
    {
      name: 'a sold sale that names nobody is paid whatever it comes to, also what was beyond',
      plan: SOLD,
      paid: [pay(CASH, 500)],
      due: 58,
      then: [[60, NOBODY]],
      ends: '现金 60',
    },
    {
      name: "what the former client's balance paid is open again for the next one",
      plan: SOLD,
      paid: [pay(CASH, 10), pay(BALANCE, 16)],
      due: 26,
      then: [[26, BEN]],
      ends: '现金 10 + 现金 0',
    },
    {
      name: 'a sold sale whose client was changed by mistake is as it was',
      plan: SOLD,
      paid: [pay(BALANCE, 26)],
      due: 26,
      then: [
        [26, BEN],
        [26, ANNA],
      ],
      ends: '余额支付 26',
    },
  ])('$name', ({ plan, hasCome, paid, due, then, ends }) => {
    let paying = openPaying(paid, charge(due), plan, { hasCome })
    // A step that names no party passes undefined, which charge turns into ANNA. That is how a row
    // goes back from BEN to her.
    for (const [toPay, party] of then) paying = followCharge(paying, charge(toPay, party), plan)
    expect(texts(paying.payments)).toBe(ends)
  })

  // Full payment moves to the new amount: 39.03 of 39.03 becomes 38, and 6.5 of 6.5 becomes 7. Any
  // other payment is only capped, so 39 becomes 38 and 20 stays. What stays open lowers the cap:
  // 38 - 10 leaves 28 of the 30.
  it.each([
    ['paid in full', 39.03, 38, 0, 38],
    ['paid in full, for more by now', 6.5, 7, 0, 7],
    ['paid in part', 20, 38, 0, 20],
    ['paid nearly', 39, 38, 0, 38],
    ['not paid', 0, 38, 0, 0],
    ['paid out but for what stays open', 30, 38, 10, 28],
  ])('a draft that was %s opens at other places with that', (_how, paid, toPay, staysOpen, now) => {
    // Only the row that comes to 7 was due 6.5 before; the others share 39.03.
    const dueBefore = toPay === 7 ? 6.5 : 39.03
    const opened = openPaying([pay(CASH, paid)], charge(toPay, ANNA, { staysOpen }), USUAL, {
      dueBefore,
    })
    expect(totalPaid(opened.payments)).toBe(now)
  })

  // Paid out is what is due less what stays open, and never below 0: 100 - 40 is 60, while 30 - 40
  // gives 0. Infinity stands for nothing left to pay out, whatever the refund comes to.
  it.each([
    ['all that was paid', 25, 0, 25],
    ['what is still open on the sale lowers the debt', 100, 40, 60],
    ['less than is open', 30, 40, 0],
    ['refunded since', 53.5, Infinity, 0],
  ])('a refund pays out %s', (_name, toPay, staysOpen, paidOut) => {
    const due = charge(toPay, ANNA, { staysOpen })
    // isNew leaves the choice undefined and the stored 0 as it is. The amount is worked out only
    // by the followCharge after it.
    const opened = openPaying([pay(CASH, 0)], due, USUAL, { isNew: true })
    expect(followCharge(opened, due, USUAL).payments[0]?.amount).toBe(paidOut)
  })
})

describe('what the user does to the payments', () => {
  const sold = openPaying([pay(CASH, 60), pay(WECHAT, 40)], charge(100), SOLD)
  // The 30 less comes off the first payment, so 30 + 40 is shown while 60 + 40 stays remembered as
  // entered. The next two tests start from this difference.
  const lowered = followCharge(sold, charge(70), SOLD)

  // The amounts handed in equal those shown, 30 and 40, so withPayments takes only the new account
  // and keeps the 60 entered at that place. With 100 due again, it returns under WECHAT.
  it('keeps what was entered while only an account is changed', () => {
    const [first, second] = lowered.payments
    const moved = withPayments(
      lowered,
      [{ ...first!, ...pay(WECHAT, first!.amount) }, second!],
      ANNA,
    )
    expect(texts(followCharge(moved, charge(100), SOLD).payments)).toBe('微信 60 + 微信 40')
  })

  // enterPaying replaces what was entered, so the former 60 is gone. 20 + 40 is less than the 100
  // due, and the rest stays open.
  it('forgets it once she enters an amount', () => {
    const entered = [pay(CASH, 20), pay(WECHAT, 40)]
    const typed = enterPaying(lowered, { entered, payer: ANNA, chosen: 'amount' })
    expect(texts(followCharge(typed, charge(100), SOLD).payments)).toBe('现金 20 + 微信 40')
  })

  // The payment is found by identity, so it must be an element of the same array; an equal copy
  // would match nothing.
  it('pays all with the first payment, or what is left with the second', () => {
    const payments = [pay(CASH, 60), pay(WECHAT, 0)]
    expect(texts(payInFull(payments, payments[0]!, 100))).toBe('现金 100 + 微信 0')
    expect(texts(payInFull(payments, payments[1]!, 100))).toBe('现金 60 + 微信 40')
  })

  // 60 + 40 covers the 100, so the first payment takes over all of it. 60 + 30 does not, and the
  // first keeps its 60.
  it('leaves a part payment as it was when the second one goes', () => {
    expect(texts(withoutSecond([pay(CASH, 60), pay(WECHAT, 40)], 100))).toBe('现金 100')
    expect(texts(withoutSecond([pay(CASH, 60), pay(WECHAT, 30)], 100))).toBe('现金 60')
  })

  // Of the 114 booked, 64 was money and 50 came from her balance. The larger of the money still
  // noted and the amount due stays: 64 - 15 gives 49 back, while 64 - 74 is below 0 and gives
  // nothing.
  it.each([
    ['goods that her balance had paid came off', 64, 74, 0],
    ['more came off than that', 15, 15, 49],
    ['what was beyond stays with it', 64, 15, 0],
    ['less is noted than is due', 20, 74, 0],
  ])('when %s of a sold sale, money goes back', (_name, cash, due, back) => {
    const booked = { paid: 114, paidFromBalance: 50 }
    expect(takenBack(booked, [pay(CASH, cash), pay(BALANCE, 10)], due)).toBe(back)
  })

  // Where her money covered the order as shown, all that is added must still fit: 40 against 20
  // held is too much, so 40 is lacking. Where it never did, only the part her balance is to pay
  // counts, 40 - 30 = 10. For a sold order just the growth matters, 45 - 40 = 5.
  it.each<[string, Partial<Parameters<typeof notInHand>[0]>, number]>([
    ['still covers the order', { shown: -50, balance: -50, unpaid: 40 }, 0],
    ['was used up by another sale', { shown: -50, balance: -20, unpaid: 40 }, 40],
    ['has never covered what she owes', { shown: -10, balance: 30, unpaid: 40 }, 0],
    ['is to pay a part itself', { shown: -10, balance: 0, unpaid: 30, onAccount: 40 }, 10],
    ['covered a part of the draft', { shown: -10, balance: -10, unpaid: 40, was: 'draft' }, 40],
    [
      'is no news to a sold order',
      { balance: 40, unpaid: 40, was: 'sold', before: { open: 40, fromBalance: 0 } },
      0,
    ],
    [
      'does not cover its growth',
      { shown: -5, balance: 0, unpaid: 45, was: 'sold', before: { open: 40, fromBalance: 0 } },
      5,
    ],
  ])('what she has in hand %s: %j lacks %d', (_, standing, lacks) => {
    // Unless a row says otherwise, onAccount equals unpaid, which means that her balance is to pay
    // nothing itself.
    const { unpaid = 0, onAccount = unpaid } = standing
    const before = { open: 0, fromBalance: 0 }
    expect(notInHand({ shown: 0, balance: 0, before, ...standing, unpaid, onAccount })).toBe(lacks)
  })

  // An amount no higher than the stored one passes at once, so 500 on a sale of 58 is fine. Only a
  // higher one is held against what is due: 60 exceeds 58, and 50 exceeds the 100 - 60 that
  // receipts left open.
  it.each([
    ['a remark is corrected on a sale that was overpaid', 500, 500, 58, 0, true],
    ['a receipt has settled more than is due now', 0, 50, 37, 328, true],
    ['more is entered than the sale comes to', 60, 50, 58, 0, false],
    ['more is entered than receipts have left open', 50, 40, 100, 60, false],
  ])('when %s: %d', (_name, paid, stored, totalInvoiceAmount, receiptFinished, passes) => {
    const objection = checkPaidWhenSold(paid, stored, { totalInvoiceAmount, receiptFinished })
    expect(objection === undefined).toBe(passes)
  })
})

/*
 * Checks the suppliers' side of the back end through requests: the sums after bookings, the choice
 * list, the rights and the picture code. Each case opens a test shop of its own, so bookings and
 * rights do not carry over from one to the next. The expected sums start from the seeded opening
 * debt of 200 that the creditor is owed.
 */
import { expect, it } from 'vitest'
import type { Envelope } from '@/foundation/core/http/replies'
import { bookDocument } from '../books/documents'
import { ACCOUNT_ITEM, accountBalance } from '../books/money'
import { SETTLEMENT_ACCOUNTS } from '../books/seed/fixed'
import { codeInPicture } from '../frame/pictureCode'
import { ACCOUNTS } from '../session/accounts'
import { testShop } from '../testShop'
import { OTHER_COMPANY } from './chain'
import { SUPPLIERS } from './seed'

const RECORD = '/admin/inner/finance/banlance/record'
const { creditor, plain, stopped } = SUPPLIERS
const accountId = SETTLEMENT_ACCOUNTS.cash.id

/**
 * A negative realAmount is money that the supplier gives back, and discountAmount lowers the debt
 * without any money moving.
 */
const payment = (realAmount: number, discountAmount = 0) => ({
  oppositeSideId: creditor.id,
  accountId,
  businessItem: ACCOUNT_ITEM.purchases,
  realAmount,
  discountAmount,
  createTime: Date.now(),
  remark: '',
})

it('lets list, debts, ledger and account agree after a purchase, a payment and a refund', async () => {
  const { db, asOwner } = testShop()
  const cash = accountBalance(db, accountId)
  // A purchase is booked with negative amounts: 129 is owed for it, and 100 of that is paid at
  // once. The summary and the ledger further down show the same figures as positive.
  const purchase = { needAmount: -129, otherCost: 6, payments: [{ accountId, amount: -100 }] }
  bookDocument(db, { kind: 'purchase', supplierId: creditor.id, ...purchase }, ACCOUNTS.owner)

  // The debt is 200 + 129 - 100 = 229 before this. Paying 150 with 9 let off leaves 70, and the 20
  // that come back raise it to 90.
  expect((await asOwner(`${RECORD}/pay.ac`, payment(150, 9))).object).toEqual({ banlance: 70 })
  expect((await asOwner(`${RECORD}/pay.ac`, payment(-20))).object).toEqual({ banlance: 90 })
  // 100 with the purchase and 150 after it went out, and 20 came in: 230 less than before.
  expect(accountBalance(db, accountId)).toBeCloseTo(cash - 230, 2)

  const him = { supplierName: creditor.supplierName }
  expect(await asOwner('/admin/inner/supplier/supplierListJSON.ac', him)).toMatchObject({
    rows: [{ balance: 90, initDebtAmount: 200 }],
  })
  // 200 + 129 - 230 - 9 = 90. The other cost of 6 is shown on its own and is not added to the 129
  // again.
  expect(await asOwner('/admin/inner/supplier/querySupplierSummaryList.ac', him)).toMatchObject({
    summary: { totalBalance: 90, payableSupplierNumber: 1 },
    rows: [
      {
        beginningBalance: 200,
        currentNeedAmount: 129,
        orderAboutOtherAmount: 6,
        currentRealAmount: 230,
        currentPromotionAmount: 9,
        endingBalance: 90,
      },
    ],
  })
  // The newest entry comes first. The 9 that were let off stand as a negative need, so the needs
  // come to 0 - 9 + 129 + 200 = 320, and 320 - 230 gives the 90 once more.
  expect(
    await asOwner(`${RECORD}/supplierRecordPageList.ac`, { oppositeSideId: creditor.id }),
  ).toMatchObject({
    totalNeedAmount: 320,
    totalRealAmount: 230,
    data: {
      rows: [
        { needAmount: 0, realAmount: -20 },
        { needAmount: -9, realAmount: 150 },
        { needAmount: 129, realAmount: 100, businessItem: 21 },
        { needAmount: 200, realAmount: 0, businessItem: ACCOUNT_ITEM.opening },
      ],
    },
  })
})

it('offers a disabled supplier to filters, but not to orders', async () => {
  const { asOwner } = testShop()
  // The search key is the pinyin initials of the first four signs of the stopped supplier's name,
  // so this also covers the search by initials.
  const find = (showDisable: number) =>
    asOwner('/admin/inner/supplier/supplierSelectJSON.ac', { searchKey: 'lcwj', showDisable })
  expect(await find(0)).toMatchObject({ optionList: [{ id: stopped.id }] })
  expect(await find(1)).toMatchObject({ optionList: [] })
})

it.each([
  [`${RECORD}/pay.ac`, payment(1)],
  [`${RECORD}/updatePay.ac`, payment(1)],
  [`${RECORD}/updateSupplierDebt.ac`, { supplierId: plain.id, initDebtAmount: 1 }],
  ['/admin/inner/supplier/querySupplierSummaryList.ac', {}],
  ['/admin/inner/supplier/supplierDelete.ac', { id: plain.id }],
])('refuses a salesperson %s', async (path, sent) => {
  expect((await testShop().asSalesperson(path, sent)).content).toContain('权限不足')
})

it('takes a picture code for one try only', async () => {
  const { asOwner } = testShop()
  const newCode = async () =>
    codeInPicture((await asOwner<Envelope<string>>('/captchaImage.ac?type=base64')).object)
  const link = { supplierId: plain.id, supplierCellphone: OTHER_COMPANY.cellphone }
  const bind = async (captcha: string) =>
    (await asOwner(`/admin/inner/supplierChain/saveSupplierChain.ac?captcha=${captcha}`, link))
      .content

  // The wrong guess uses up the picture, so its right code is refused straight afterwards. The two
  // calls must run in this order. A new code then passes even when it is sent in lower case.
  const spoilt = await newCode()
  expect([await bind('0000'), await bind(spoilt)]).toEqual(Array(2).fill('图片验证码不正确'))
  expect(await bind((await newCode()).toLowerCase())).toBe('绑定成功')
})

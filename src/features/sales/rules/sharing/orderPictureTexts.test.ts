/*
 * Checks the wording on an order's picture: the promotions taken off, the line for the client's
 * balance, and the list of codes at the end. Amounts are formatted with the currency symbol held
 * in the shared ServerConfig, so it is set before each case.
 */
import { beforeEach, expect, it } from 'vitest'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { balanceOrDebtText, codeListOf, promotionText } from './orderPictureTexts'

beforeEach(() => void (ServerConfig.currencySymbol = '¥'))

const order = { promotionDiscount: 95, promotionAmount: 3, couponPromotionAmount: 10 }

// Kind 7 has no text of its own, so it reads like an order without promotions.
it.each([
  [[], '无'],
  [[7], '无'],
  [[1, 100], '95% (积分折扣)，¥10.00 (优惠券)'],
  [[2], '¥3.00 (积分抵现)'],
])('tells of the promotions %j: %s', (kinds, text) => {
  expect(promotionText({ ...order, promotionTypeArr: kinds as [] })).toBe(text)
})

it.each([
  [0, '上次余额：', 0],
  [12.5, '上次欠款：', 12.5],
  [-3, '上次余额：', 3],
])('names a balance of %f before the order', (beforeBalance, text, val) => {
  // The 1 in `banlance` differs from each expected `val`, so a case fails if 'lastDebt' reads it
  // instead of `beforeBalance`.
  const printable = { order: { beforeBalance }, extraData: { banlance: 1 } }
  expect(balanceOrDebtText('lastDebt', printable)).toMatchObject({ text, val })
  expect(balanceOrDebtText('lastDebt', { ...printable, extraData: null })).toBeUndefined()
})

it('takes each code once, and puts the order’s own link in its place where there is one', () => {
  const marker = '/brd/static/view#/offlineOrderDetail'
  const setting = {
    text: ['A', 'A', marker],
    qrCodedescrip: ['first', 'second', 'order'],
    slogan: '',
    enable: true,
    imgUrl: null,
    isColumn: true,
  }
  const codes = (url?: string) =>
    codeListOf(setting, url)?.codeList.map((code) => Object.values(code))
  // The second 'A' goes together with its description, and the order's code still keeps 'order',
  // the description from its own place.
  expect(codes('https://o')).toEqual([
    ['A', 'first'],
    ['https://o', 'order'],
  ])
  expect(codes()?.[1]).toEqual([marker, 'order'])
  expect(codeListOf({ ...setting, enable: false })).toBeUndefined()
})

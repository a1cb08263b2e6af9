import { expect, test } from 'vitest'
import { inMenuOrder } from './toolOrder'

test.each([
  ['PROMOTIONDISCOUNT COUPON SMSERVICE', 'PROMOTIONDISCOUNT SMSERVICE COUPON'],
  ['SMSERVICE COUPON', 'COUPON SMSERVICE'],
  ['COUPON PROMOTIONDISCOUNT', 'COUPON PROMOTIONDISCOUNT'],
])('%s is shown as %s', (published, shown) => {
  const entries = published.split(' ').map((name) => ({ name }))
  expect(inMenuOrder(entries).map(({ name }) => name)).toEqual(shown.split(' '))
})

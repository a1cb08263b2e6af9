import { expect, it } from 'vitest'
import { BalanceBusinessItem } from './balanceBusinessItem'
import { OrderType } from './orderType'
import { PrintType } from './printType'

// These codes are stored by the cloud and on devices, so each must keep its one meaning.
it.each([
  ['a movement of a balance', BalanceBusinessItem.getBusinessItem.map(({ val }) => val), 36, 22],
  ['a document', Object.keys(OrderType.typeName).map(Number), 9, 20],
  ['a print job', Object.keys(PrintType.printTypeName).map(Number), 3, 3],
])('%s has one code for each of its kinds', (_what, codes, known, count) => {
  expect(codes).toContain(known)
  expect(new Set(codes).size).toBe(count)
})

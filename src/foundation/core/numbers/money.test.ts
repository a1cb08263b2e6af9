/*
 * Checks how amounts are written and summed. The rows hold functions, so each call reads
 * `ServerConfig` when its own test runs. They count on a price precision of 2, while the last test
 * changes that shared object and has to put it back.
 */
import { expect, onTestFinished, test } from 'vitest'
import { ServerConfig } from '../serverConfig'
import {
  filterAmountTenThousand,
  filterAmountTenThousandNew,
  filterAmountTenThousandPlus,
  lbAmount,
  lbCurrency,
  lbCurrencyBig,
  lbCurrencyPlus,
  lbMoney,
  linePrice,
  printCurrency,
  sumFor2Places,
} from './money'

test.each<[() => unknown, unknown]>([
  [() => lbCurrency(-1234.5), '¥- 1,234.50'],
  [() => lbCurrency('999999.995', ''), '1,000,000.00'],
  [() => lbCurrency(1.005, '$', 0), '$1.01'],
  [() => lbCurrency(-0.001), '¥0.00'],
  [() => lbCurrency('abc'), ''],
  [() => lbCurrencyBig(-0.001), '¥- 0.00'],
  [() => lbCurrencyPlus(12), '+ ¥12.00'],
  [() => lbCurrencyPlus(-12), '- ¥12.00'],
  [() => lbCurrencyPlus(0), '¥0.00'],
  [() => linePrice(4.2), '¥4.20'],
  [() => linePrice(0.0833), '¥0.0833'],
  [() => linePrice(12.600000000000001), '¥12.60'],
  [() => linePrice(undefined), ''],
  [() => printCurrency(5.5), '5.50'],
  [() => printCurrency(5.555), '5.555'],
  [() => filterAmountTenThousand(99999.99), '¥99,999.99'],
  [() => filterAmountTenThousand(123456), '¥12.35万'],
  [() => filterAmountTenThousand(-250_000_000), '¥- 2.50亿'],
  [() => filterAmountTenThousandNew(12345), '¥1.23万'],
  [() => filterAmountTenThousandPlus(12.345), '¥12.345'],
  [() => filterAmountTenThousandPlus(1200), '¥1,200'],
  [() => sumFor2Places([0.005, '0.005', null]), 0.02],
  [() => sumFor2Places(1.239), 1.23],
])('%s gives %j', (show, expected) => {
  expect(show()).toBe(expected)
})

test("amounts follow the company's symbol and precision", () => {
  const before = { ...ServerConfig }
  // Runs even when an expectation below fails, so the changed settings cannot leak into another
  // test.
  onTestFinished(() => void Object.assign(ServerConfig, before))
  Object.assign(ServerConfig, { currencySymbol: '฿', pricePrecision: 0 })
  expect([lbCurrency(123456.5), lbMoney(64.5)]).toEqual(['฿123,457', '฿64.50'])
  // 39 has no remainder by 1 and takes the 0 places of prices; 39.03 has one and takes 2.
  expect([lbAmount(39), lbAmount(39.03)]).toEqual(['฿39', '฿39.03'])
})

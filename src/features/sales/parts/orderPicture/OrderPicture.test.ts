/*
 * Mounts the order picture in a detached element and reads the text it shows. `draw` fills the
 * payload around an order, so a case gives the reply and, if it matters, the chosen fields. The
 * cases cover the parts of a goods line and the wording of debts.
 */
import { expect, test } from 'vitest'
import { createApp } from 'vue'
import type { PrintedOrderReply } from '../../print/printableOrder'
import OrderPicture from './OrderPicture.vue'

function draw(orderDetail: PrintedOrderReply, selectColumnNames?: string[]) {
  const place = document.createElement('div')
  const payload = {
    androidChannel: '',
    orderDetail,
    printData: { logo: '', templateName: '甲', headerText: '', footerText: '' },
    printConfig: { selectColumnNames },
    industryConfig: {},
    companyConfigData: { quantityPrecision: 2, pricePrecision: 2, saleDescribe: '' },
  }
  createApp(OrderPicture, { payload }).mount(place)
  return place
}

test.each([
  [['goodsName', 'quantity'], '水 2', false],
  [undefined, '水 2 × 3.00 6.00', true],
])('with the fields %j a line reads %j', (selectColumnNames, line, hasTotal) => {
  // 2 × 3.00 gives 6.00. With two chosen fields the price and both amounts disappear, and
  // `filter(Boolean)` drops elements left empty.
  const orderGood = [{ goodName: '水', unitQuantity: 2, truePrice: 3, trueAmount: 6 }]
  const place = draw({ order: { trueTotalAmount: 6 }, orderGood }, selectColumnNames)
  const texts = [...place.querySelectorAll('.line .name, .line span, .line b')]
  expect(
    texts
      .map((text) => text.textContent)
      .filter(Boolean)
      .join(' '),
  ).toBe(line)
  expect(place.textContent?.includes('商品金额6.00')).toBe(hasTotal)
})

test.each([
  ['as the sale left it', 4, /本单欠款4.00上次余额0.00累计欠款4.00/],
  ['settled since', 0, /\[开单时]本单欠款4.00上次余额0.00\[截至[-\d: ]+]累计余额0.00/],
])('of an account %s it says which debt is which', (_, banlance, debts) => {
  // 6 − 2 leaves 4 owed on a former balance of 0. A balance of 4 today agrees with that; 0 does
  // not, so the two states get dated headings.
  const order = { trueTotalAmount: 6, alreadyPaid: 2, beforeBalance: 0 }
  expect(draw({ order, extraData: { banlance } }).textContent).toMatch(debts)
})

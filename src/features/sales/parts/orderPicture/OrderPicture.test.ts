import { expect, test } from 'vitest'
import { createApp } from 'vue'
import OrderPicture from './OrderPicture.vue'

test.each([
  [['goodsName', 'quantity'], '水 2', false],
  [undefined, '水 2 × 3.00 6.00', true],
])('with the fields %j a line reads %j', (selectColumnNames, line, hasTotal) => {
  const place = document.createElement('div')
  const orderGood = [{ goodName: '水', unitQuantity: 2, truePrice: 3, trueAmount: 6 }]
  const payload = {
    androidChannel: '',
    orderDetail: { order: { trueTotalAmount: 6 }, orderGood },
    printData: { logo: '', templateName: '甲', headerText: '', footerText: '' },
    printConfig: { selectColumnNames },
    industryConfig: {},
    companyConfigData: { quantityPrecision: 2, pricePrecision: 2, saleDescribe: '' },
  }
  createApp(OrderPicture, { payload }).mount(place)
  const texts = [...place.querySelectorAll('.line .name, .line span, .line b')]
  expect(
    texts
      .map((text) => text.textContent)
      .filter(Boolean)
      .join(' '),
  ).toBe(line)
  expect(place.textContent?.includes('商品金额6.00')).toBe(hasTotal)
})

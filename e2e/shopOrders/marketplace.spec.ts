/*
 * Drives the marketplace-order and shop screens in a browser and checks results both on the page
 * and in the web shop's database. An order is found by its buyer on the screen and by its seed
 * name in the database, so it can be followed through both. The first two tests take orders from
 * linking or conversion to shipping, in batches and singly; the later two also write to the
 * database behind the open page, to see that a colleague's changes survive. Steps build on the
 * page, selection and stored row that earlier ones left.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { DELIVERY_COMPANIES } from '../../backend/delivery/shipping/seed'
import { readEshopOrder } from '../../backend/shopOrders/marketplace/read'
import { ESHOP_ORDERS, eshopOrderId, ESHOPS } from '../../backend/shopOrders/marketplace/seed'
import type { App } from '../support/app'
import { choose, field, flip, tap } from '../support/controls'
import { choosePrinter, takePaper } from '../support/printer'
import { expect, test } from '../support/test'

const { freight, sf } = DELIVERY_COMPANIES
const [linked] = ESHOP_ORDERS.linked.buyer
const [unlinked] = ESHOP_ORDERS.unlinked.buyer

/**
 * Reads the stored order anew at each call and does not retry, so after a write it belongs behind
 * a toast, answer or text that shows the write is done.
 */
const orderNow = ({ shops }: App, name: keyof typeof ESHOP_ORDERS) =>
  readEshopOrder(shops.web, eshopOrderId(shops.web, name))

const rowOf = (app: App, buyer: string) =>
  app.screen.getByRole('listitem').filter({ hasText: buyer })

/**
 * Clicking toggles, so the list must have nothing ticked beforehand: two clicks from zero give 已选
 * 2, while a row already ticked would be cleared and the count would miss.
 */
async function tickBoth(app: App) {
  for (const buyer of [unlinked, linked]) {
    await app.screen.getByRole('checkbox', { name: `选择${buyer}` }).click()
  }
  await expect(app.screen).toContainText('已选 2')
}

test('a marketplace order is linked, converted, numbered, printed and shipped', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.ecommerce')
  await tap(app.screen, '网店订单')
  await expect(rowOf(app, unlinked)).toContainText(orderNow(app, 'unlinked').orderSn)
  await tap(app.screen, unlinked)
  await app.expectState('eventmenu.eshopOrderEdit')
  await tap(app.screen, '转销售单')
  await app.answer('您还有商品尚未关联内部商品')
  await tap(app.screen, /^关联：/)
  await app.window.getByPlaceholder('名称/货号/条码').fill(GOODS.candle.goodsSn)
  await app.answer(`商品货号：${GOODS.candle.goodsSn}`, '保存')
  await expect(app.screen).toContainText(`内部商品 ${GOODS.candle.goodsSn}`)
  // The space is what gets this remark refused; the same words without it pass.
  await field(app.screen, '备注').fill('请尽快 发货')
  await tap(app.screen, '转销售单')
  await expect(app.toast).toHaveText('不支持输入表情符号或特殊符号')
  await field(app.screen, '备注').fill('请尽快发货')
  await tap(app.screen, '转销售单')
  await app.answer('您要将选中的订单转为销售单吗？')
  await app.answer('转销售单成功', '确认')
  await app.expectState('eventmenu.taoBaoOrderList')
  await expect(rowOf(app, unlinked)).toContainText('已转销售单')
  expect(orderNow(app, 'unlinked')).toMatchObject({ remark: '请尽快发货' })

  await tickBoth(app)
  await tap(app.screen, '批量操作')
  await choose(app, '打 印 快 递 单')
  await tap(app.window, /^物流公司/)
  await choose(app, '德邦物流')
  // The start number rises by one per order and keeps its leading zeros: the linked order gets
  // 0098 and the unlinked one 0099, although the unlinked one was ticked first.
  await field(app.window, '起始单号').fill('0098')
  await tap(app.window, '设置单号')
  await expect(app.toast).toHaveText('设置成功!')
  expect(orderNow(app, 'linked').deliverySn).toBe('0098')
  expect(orderNow(app, 'unlinked').deliverySn).toBe('0099')
  await tap(app.window, '打印')
  await choosePrinter(app)
  const papers = await takePaper(app, 2)
  expect(papers[0]).toMatch(new RegExp(`${ESHOPS.taobao.sender}[^]*${linked}`))
  expect(papers[1]).toContain(unlinked)
  await app.expectState('eventmenu.taoBaoOrderList')
  await tap(app.window, '关闭')
  await expect(rowOf(app, linked)).toContainText('已打印快递单')
  await expect(app.screen).toContainText('已选 2')

  // A new filter empties the selection. The wait for 已选 0 has to come before tickBoth, whose
  // clicks could otherwise untick the rows still selected from printing.
  await tap(app.screen, /^筛选/)
  await choose(app, '等待卖家发货')
  await tap(app.window, '确定')
  await expect(app.screen).toContainText('已选 0')
  await tickBoth(app)
  await tap(app.screen, '批量操作')
  await choose(app, '发 货')
  await expect(app.toast).toHaveText('完成!')
  await expect(rowOf(app, linked)).toHaveCount(0)
  expect(orderNow(app, 'unlinked').isSend).toBe(1)
})

test('a batch asks after a refusal whether it goes on, and one order is shipped by its own number', async ({
  app,
}) => {
  await app.signIn()
  await app.open('eventmenu.taoBaoOrderList')
  await tickBoth(app)
  // A third order joins the batch: it has to end up converted although the unlinked one was
  // refused, which shows that the batch went on.
  await app.screen.getByRole('checkbox', { name: /^选择义乌/ }).click()
  await tap(app.screen, '批量操作')
  await choose(app, '转 销 售 单')
  await app.answer(/尚未关联内部商品[^]*是否继续处理其他订单/)
  await expect(app.toast).toHaveText('已完成!')
  await expect(rowOf(app, '义乌')).toContainText('已转销售单')

  await tickBoth(app)
  await tap(app.screen, '批量操作')
  await choose(app, '删 除')
  await app.answer(/共选中 2张订单，其中有1张[^]*其它 1张订单/)
  await expect(rowOf(app, unlinked)).toHaveCount(0)

  await tap(app.screen, linked)
  await app.expectState('eventmenu.eshopOrderEdit')
  await tap(app.screen, '发货')
  await expect(app.toast).toHaveText('物流单号不能为空！')
  await field(app.screen, '物流单号').fill('DPK3600099999')
  await tap(app.screen, '更多')
  await choose(app, '打印快递单')
  await app.answer('您要打印快递单吗？')
  await choosePrinter(app)
  expect((await takePaper(app))[0]).toMatch(new RegExp(`${ESHOPS.taobao.sender}[^]*${linked}`))
  await tap(app.screen, '发货')
  await app.expectState('eventmenu.taoBaoOrderList')
  await expect(rowOf(app, linked)).toHaveCount(0)
  expect(orderNow(app, 'linked')).toMatchObject({ isSend: 1, deliverySn: 'DPK3600099999' })
})

test('what a colleague stores of an order meanwhile outlasts a save, a conversion and a correction', async ({
  app,
}) => {
  const db = app.shops.web
  const id = eshopOrderId(db, 'linked')
  // Writes straight to the row, past the page, as another user's save would. Fields that are not
  // edited on the page must not be written back over these values.
  const colleague = (fields: object) => db.update('eshopOrders', id, { ...fields })
  colleague({ address: '' })
  await app.signIn()
  await app.open('eventmenu.taoBaoOrderList')
  await tap(app.screen, linked)
  await field(app.screen, '备注').fill('易碎')
  colleague({ deliverySn: 'DPK1', storehouseId: 2 })
  await tap(app.screen, '保存')
  await app.answer('保存成功', '确认')
  await expect(field(app.screen, '物流单号')).toHaveValue('DPK1')
  expect(orderNow(app, 'linked')).toMatchObject({ remark: '易碎', storehouseId: 2 })

  await tap(app.screen, '修改收货人')
  await field(app.window, '电话').fill('13588009999')
  colleague({ district: '西湖区' })
  await tap(app.window, '保存')
  await app.answer('保存成功')
  await expect(app.screen).toContainText('13588009999')
  // The phone was typed in the window, the district was stored while it was open, and the address
  // was emptied before sign-in and has to stay empty.
  const corrected = { cellphone: '13588009999', district: '西湖区', address: '' }
  expect(orderNow(app, 'linked')).toMatchObject(corrected)

  await field(app.screen, '备注').fill('易碎轻放')
  await field(app.screen, '物流单号').fill('DPK2')
  // Her number is that of the company she sees.
  colleague({ deliveryId: sf.id })
  // Both sides have changed the shipping by now, so a second question follows the usual one. Going
  // on keeps company and number as a pair: freight with DPK2, not sf with DPK2.
  await tap(app.screen, '转销售单')
  await app.answer('您要将选中的订单转为销售单吗？')
  await app.answer('同事刚刚也改过', '继续保存')
  await app.answer('转销售单成功', '确认')
  const converted = { remark: '易碎轻放', deliveryId: freight.id, deliverySn: 'DPK2' }
  expect(orderNow(app, 'linked')).toMatchObject(converted)

  await expect(rowOf(app, linked)).toContainText('DPK2')
  // Stored after the row has shown DPK2. Shipping from the row must not write that displayed
  // number back, so DPK3 stays.
  colleague({ deliverySn: 'DPK3' })
  await tap(rowOf(app, linked), '发货')
  await expect(app.toast).toContainText('发货成功！')
  expect(orderNow(app, 'linked')).toMatchObject({ isSend: 1, deliverySn: 'DPK3' })
})

test('a shop is linked, changed and, once it has orders, kept', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.eshopList')
  await tap(app.screen, '新增网店')
  await field(app.screen, '网店名称').fill(ESHOPS.taobao.name)
  await tap(app.screen, '保存')
  await expect(app.toast).toHaveText('请选择网店类型')
  await tap(app.screen, /^网店类型/)
  await choose(app, '1688')
  await tap(app.screen, '保存')
  await app.answer('网店名称已存在，请输入其他名称')
  await field(app.screen, '网店名称').fill('好味来二店')
  await tap(app.screen, '保存')
  await app.answer('保存成功', '确认')
  const db = app.shops.web
  const readShop = () => db.get<{ id: number }>(`SELECT * FROM eshops WHERE name = '好味来二店'`)
  // Stored after the form has saved the new shop, so the form has not been given this sender. Its
  // next save has to switch inUse to 0 and leave the sender alone.
  db.update('eshops', Number(readShop()?.id), { sender: '同事填的寄件人' })
  await flip(app.screen, '启用')
  await tap(app.screen, '保存')
  await app.answer('保存成功', '确认')
  expect(readShop()).toMatchObject({ inUse: 0, sender: '同事填的寄件人' })
  await app.pressBack()
  await expect(rowOf(app, '好味来二店')).toContainText('已停用')

  await tap(app.screen, ESHOPS.taobao.name)
  await tap(app.screen, '更多')
  await choose(app, '删除')
  await app.answer('您确定要删除该店铺?', '确认')
  await app.answer('删除失败，该网店已经被使用')
})

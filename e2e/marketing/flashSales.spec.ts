/*
 * Takes one flash sale through its whole life: drafted, saved, put online, stopped and copied. The
 * stage decides what may be done, so prices can be changed before the start and in the copy, but
 * not while the sale is running.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { button, choose, field, tap } from '../support/controls'
import { enterOnKeypad } from '../support/sale'
import { expect, test } from '../support/test'

const { shirt } = GOODS

test('a flash sale with specs is saved, put online and stopped', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.flashSale')
  await tap(app.screen, '新增秒杀')
  await field(app.screen, '活动名称').fill('T恤秒杀')
  await tap(app.screen, /^商品/)
  await app.window.getByRole('searchbox').fill(shirt.name)
  const rows = app.window.getByRole('listitem')
  await expect(rows).toHaveCount(1)
  await rows.click()
  // The item cannot join the sale before it is on the shelf. Answering the question puts it there
  // but does not choose it, so the row is clicked a second time.
  await app.answer('商品尚未上架到Brindle，请先上架', '上架商品')
  await expect(rows.getByText('未上架')).toBeHidden()
  await rows.click()
  await tap(app.window, '蓝色')
  await tap(app.window, '确定')

  await expect(button(app.screen, /秒杀价：59$/)).toHaveCount(2)
  // One entry replaces the price of both specs, from 59 to 39.
  await tap(app.screen, '统一秒杀价')
  await enterOnKeypad(app, '39', '确认')
  // It is saved, also when it cannot be read again.
  await app.loseNextRequest('/getFlashSaleDetail.ac')
  await tap(app.screen, '保存')
  await expect(app.screen.getByText('待上线')).toBeVisible()
  await expect(button(app.screen, /秒杀价：39$/)).toHaveCount(2)

  // Before the sale has begun, its notice only goes out at a time.
  await tap(app.screen, /^公众号通知/)
  await app.expectState('eventmenu.noticeSetting')
  await expect(app.screen).toContainText('通知时间')
  await expect(app.screen).not.toContainText('立即发送')
  await tap(app.screen, /^粉丝/)
  await choose(app, '全部粉丝')
  await tap(app.screen, '保存')
  await app.answer('向全部粉丝发送通知')
  // The notice is stored as waiting to be sent, not sent.
  await expect(button(app.screen, /^待发送的通知/)).toContainText('1')

  await tap(app.screen, '上线')
  await app.answer('上线活动后，秒杀活动将会展示给客户', '确定上线')
  await expect(app.screen.getByText('进行中')).toBeVisible()
  // Clients can already see the price, so it is locked from here on.
  await expect(button(app.screen, /秒杀价：39$/).first()).toBeDisabled()

  await tap(app.screen, /^推广活动/)
  await tap(app.window, '短信推广')
  await app.expectState('eventmenu.smsSetting')
  // Coming from a sale, the message screen opens on the tab for activities.
  await expect(app.screen.getByRole('tab', { name: '活动营销' })).toHaveAttribute(
    'aria-selected',
    'true',
  )
  await app.pressBack()
  await tap(app.screen, '停止活动')
  await app.answer(/活动已开始/, '确定停止')
  await expect(app.screen.getByText('已停止')).toBeVisible()

  await tap(app.screen, '更多')
  await choose(app, '复制活动')
  // The copy takes over the price of 39 and is a draft again, so the price can be edited.
  await expect(button(app.screen, /秒杀价：39$/).first()).toBeEnabled()
  await expect(button(app.screen, '保存')).toBeVisible()
})

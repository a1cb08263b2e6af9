/*
 * Plays a new shop's first day through the screens, from registration to the reports, and compares
 * each figure with sums done by hand. The helper functions are the steps of that day, and they
 * hand nothing to each other but the state of the shop: goods, debts, stock and accounts left by
 * one are what the next starts from. They must therefore run in the order of the test at the end,
 * and a changed price or quantity in one step shifts the expected figures in later steps, in
 * `REPORTS` and in the closing checks.
 */
import type { Locator } from '@playwright/test'
import type { App } from '../support/app'
import { button, choose, field, flip, tap } from '../support/controls'
import { finishCount } from '../support/counts'
import {
  fillInDetails,
  nameShop,
  passCaptcha,
  signInByHand,
  typeNumber,
  typeSentCode,
} from '../support/entry'
import { expectShown, goHome, openFunction } from '../support/home'
import { chooseIn, expectFigure, moneyField } from '../support/money'
import { chooseFromMenu } from '../support/orders'
import { expectPayable } from '../support/purchase'
import {
  addByTap,
  chooseClient,
  enterOnKeypad,
  expectDue,
  expectSold,
  lineOf,
  openNewSale,
} from '../support/sale'
import { expect, test } from '../support/test'

// What the day comes to, worked out by hand. Tea is counted in 斤, of which 20 are a 箱; cake in 盒.
//
//                     tea                       cake                     money
// opening stock       +2.5 at 28
// purchase            +40 at 27.15 (2箱 × 543)  +30 at 11.30             1425, of which 800 in cash
//   so it costs       (70 + 1086) / 42.5 = 27.20   11.30
// sale at 95%         -2.5 × 43.23 = 108.08     -3.5 × 17.86 = 62.51     1035.09, less 0.09: 500 in cash
//                     -20 (1箱) = 864.50
// receipt                                                                200.50 by WeChat, 4.50 let off
// return              +0.5 × 43.23 = 21.62      +1.5 × 17.86 = 26.79     48.41, less 0.21: off her debt
// to the back yard    4.5                       6
// counted there       4, so -0.5                7, so +1
// sale from there                               -2 × 18.80               37.60 into a new till
// the salesperson's                             -1 × 18.80               18.80 in cash
//
// Stock: tea 16 + 4, cake 21 + 5, at 20 × 27.20 + 26 × 11.30 = 837.80. She owes 535 - 205 - 48.20.
// Sold: tea 950.96 for 22 that cost 598.40, cake 92.12 for 5 that cost 56.50.

/** The reports of the tab "统计", with the tab on their screen after ">", and what each must show. */
const REPORTS = {
  经营概况: `销售额 ¥1,043.08 | 销售单数 3 | 销量 27 | 采购额 ¥1,425.00 | 采购单数 1 | 采购量 70
    | 账户余额 ¥- 43.10 | 客户欠款 ¥281.80 | 欠供应商 ¥625.00 | 库存成本 ¥837.80 | 库存总量 46`,
  '经营统计>经营概览': `收入 ¥756.90 | 支出 ¥800.00 | 净收入 ¥- 43.10 | 销售额 ¥1,043.08 | 成本 ¥654.90
    | 毛利 ¥388.18 | 毛利率 37.21% | 售出金额 ¥1,091.49 | 退货金额 ¥48.41 | 销售单数 3 | 净销量 27
    | 购入金额 ¥1,425.00 | 采购单数 1 | 净采购量 70 | 消费客户 1 | 客单价 ¥1,043.08 | 新增客户 1
    | 账户余额 ¥- 43.10 | 客户欠款 ¥281.80 | 欠供应商 ¥625.00 | 库存成本 ¥837.80 | 库存总量 46
    | 周姐茶馆 3单 ¥1,043.08 | 周姐茶馆 ¥281.80 | 明前龙井 22 | 桂花糕 5 | 陈晨 ¥1,024.28 | 小满 ¥18.80`,
  '经营统计>经营明细': `销售额 ¥1,043.08 | 退货金额 ¥48.41 | 销售单数 3 | 销售数量 27 | 采购额 ¥1,425.00
    | 采购单数 1 | 采购数量 70 | 盘盈 1 | 盘亏 0.5 | 调拨 10.5 | 库存总量 46 | 库存成本 ¥837.80
    | 采购支出 - ¥800.00 | 销售收入 + ¥756.90 | 现金 - ¥281.20 | 微信收款 + ¥200.50
    | 后院钱箱 + ¥37.60`,
  '营收报表>销售信息': `已收金额 ¥756.90 | 退款金额 ¥0.00 | 销售数量 29 | 退货数量 2
    | 销售单 3单 · 数量 29 ¥1,091.49 | 退货单 1单 · 数量 2 ¥48.41`,
  '营收报表>收款信息': `收入 ¥756.90 | 支出 ¥800.00 | 现金 ¥518.80 | 微信收款 ¥200.50
    | 后院钱箱 ¥37.60`,
  '营收报表>欠款信息': `产生欠款 ¥535.00 | 已还金额 ¥253.20 | 剩余欠款 ¥281.80 | 周姐茶馆 ¥281.80`,
  '客户分析>客户概览': `消费客户 1 | 新增客户 1 | 客单价 ¥1,043.08 | 消费金额 ¥1,043.08 | 消费单数 3
    | 消费数量 27`,
  '客户分析>活跃分析': '周姐茶馆 3 ¥1,043.08 | 27 ¥363.83 ¥48.41',
  销售报表: `销售额 ¥1,043.08 | 数量 27 | 毛利 ¥388.18 | 平均毛利率 37.21% | 明前龙井 | 毛利 ¥352.56
    | 37.07% | ¥950.96 | 数量 22 | 桂花糕 | 毛利 ¥35.62 | 38.67% | ¥92.12 | 数量 5`,
  '销售统计>按商品': '明前龙井 22.5 22 ¥950.96 | 桂花糕 6.5 5 ¥92.12',
  '销售统计>按客户': '周姐茶馆 | ¥1,043.08',
  '利润分析>商品利润': `销售额 ¥1,043.08 | 成本 ¥654.90 | 毛利 ¥388.18 | 毛利率 37.21%
    | 明前龙井 ¥352.56 37.07% ¥950.96 ¥598.40 22 | 桂花糕 ¥35.62 38.67% ¥92.12 ¥56.50 5`,
  '利润分析>门店利润':
    '总店 ¥373.18 37.11% ¥1,005.48 ¥632.30 25 | 公共 ¥15.00 39.89% ¥37.60 ¥22.60 2',
  '利润分析>销售单利润':
    '¥18.80 ¥11.30 1 | ¥37.60 ¥22.60 2 | ¥- 48.41 ¥- 30.55 -2 | ¥1,035.09 ¥651.55 26',
  '利润分析>客户利润': '周姐茶馆 ¥388.18 37.21% ¥1,043.08 ¥654.90 27',
  '利润分析>商品分类利润': '未分类 ¥388.18 37.21% ¥1,043.08 ¥654.90 27',
  '利润分析>品牌利润': '无品牌 ¥388.18 37.21% ¥1,043.08 ¥654.90 27',
  '利润分析>销售员利润':
    '陈晨 ¥380.68 37.17% ¥1,024.28 ¥643.60 26 | 小满 ¥7.50 39.89% ¥18.80 ¥11.30 1',
  销量走势: '¥0.00 ¥0.00 0 | ¥1,043.08 ¥388.18 27',
  毛利分析: '总毛利 ¥388.18 | 平均毛利率 37.21% | 明前龙井 ¥352.56 | 桂花糕 ¥35.62',
  '商品分析>热销': '明前龙井 SP00001 22 ¥950.96 20 20 | 桂花糕 SP00002 5 ¥92.12 26 26',
  '商品分析>客户补单': '购买数量 6.5 | 周姐茶馆 桂花糕 3 6.5',
  利润贡献: '明前龙井 ¥352.56 90.82% | 桂花糕 ¥35.62 9.18%',
  商品销量: '明前龙井 | ¥950.96 | 销量 22 | 桂花糕 | ¥92.12 | 销量 5',
  采购报表:
    '采购额 ¥1,425.00 | 数量 70 | 单数 1 | 明前龙井 | ¥1,086.00 | 数量 40 | 桂花糕 | ¥339.00 | 数量 30',
  进销对比: '明前龙井 SP00001 40 ¥1,086.00 22 ¥950.96 | 桂花糕 SP00002 30 ¥339.00 5 ¥92.12',
  盘点报表: `盈亏数量 0.5 | 盈亏金额 ¥- 2.30 | 桂花糕 | 账面 6 | 实盘 7 | 盈亏 +1
    | 明前龙井 | 账面 4.5 | 实盘 4 | 盈亏 -0.5`,
  调拨报表: '调拨数量 10.5 | 调拨单数 1 | 桂花糕 | 数量 6 | 明前龙井 | 数量 4.5',
  商品汇总:
    '桂花糕 | 销售 5盒 | 采购 30盒 | 库存 26盒 | 明前龙井 | 销售 1箱2斤 | 采购 2箱 | 库存 1箱',
  资金流水: `收入 ¥756.90 | 支出 ¥800.00 | 结余 - ¥43.10 | 现金 | - ¥281.20 | 微信收款 | ¥200.50
    | 后院钱箱 | ¥37.60`,
  结算账户: '启用账户余额 ¥- 43.10 | 现金 | ¥- 281.20 | 微信收款 | ¥200.50 | 后院钱箱 | ¥37.60',
  库存查询:
    '库存总数（不含停用） 46 | 库存成本（不含停用） ¥837.80 | 明前龙井 | 20斤 ¥544.00 | 桂花糕 | 26盒 ¥293.80',
  库存流水: '库存增加 86 | 库存减少 40 | 净变动 +46',
}

/**
 * The owner registers with this number and signs in with it again once the salesperson is done.
 */
const PHONE = '13712340001'
/**
 * Used for both the owner's and the salesperson's account.
 */
const PASSWORD = 'Shop#2024a'
/**
 * Names serve as keys throughout: rows and lines are found by them, and `REPORTS` repeats them as
 * plain text, so a new name has to be changed there too.
 */
const [TEA, CAKE] = ['明前龙井', '桂花糕']

const rowOf = (place: Locator, name: string) =>
  place.getByRole('listitem').filter({ hasText: name })
/**
 * `unit` picks among the 增加 buttons of one row, counted from 0. For tea, 0 is 斤 and 1 is 箱; cake
 * has only 0.
 */
const add = (app: App, name: string, unit = 0) =>
  rowOf(app.window, name).getByRole('button', { name: '增加' }).nth(unit).click()

async function register(app: App) {
  await app.startAsKnown()
  await typeNumber(app, PHONE)
  await tap(app.screen, '获取验证码')
  await passCaptcha(app)
  await typeSentCode(app)
  await tap(app.screen, '注册')
  // Tapping 注册 without having agreed to the terms brings up this question, and agreeing there
  // carries the registration on.
  await app.answer('注册前，请阅读并同意', '同意')
  await fillInDetails(app, '批发', PASSWORD)
  await tap(app.screen, '完成注册')
  await app.expectState('eventmenu.industryInformation')
  await tap(app.screen, '保存')
  await nameShop(app, '晨光副食', '陈晨')
}

/**
 * Tea gets two units and an opening stock, cake one unit and none, so that the later steps meet
 * both kinds. The first cake in stock comes from the purchase.
 */
async function addGoods(app: App) {
  await tap(app.screen.getByRole('navigation'), '商品')
  await tap(app.screen, '新增商品')
  await field(app.screen, '商品名称').fill(TEA)
  await flip(app.screen, '多单位')
  await tap(app.window, /^主单位/)
  await choose(app, '斤')
  await tap(app.window, '选择辅单位')
  await choose(app, '箱')
  // One 箱 is 20 斤. The box prices follow from this: 20 × 45.5 = 910 for a sale and 20 × 28 = 560
  // for a purchase.
  await field(app.window, '换算关系').fill('20')
  await tap(app.window, '确认')
  for (const [price, amount] of [
    [/^销售价/, '45.5'],
    [/^采购价/, '28'],
  ] as const) {
    await tap(app.screen, price)
    await field(app.window, '斤').fill(amount)
    await tap(app.window, '确认')
  }
  await tap(app.screen, /^初始库存/)
  await field(app.window, '斤').fill('2.5')
  await tap(app.window, '完成')
  await tap(app.screen, '保存')

  await tap(app.screen, '新增商品')
  await field(app.screen, '商品名称').fill(CAKE)
  await tap(app.screen, /^单位/)
  await choose(app, '盒')
  await field(app.screen, '销售价').fill('18.8')
  await field(app.screen, '采购价').fill('11.3')
  await tap(app.screen, '保存')
  // The goods added last stand first. The test needs this list to be exactly two rows long.
  await expect(app.screen.getByRole('listitem')).toHaveText([/桂花糕/, /明前龙井.*库存 2.5斤/])
  await tap(app.screen.getByRole('navigation'), '首页')
}

/**
 * The supplier is created in the middle of the purchase, and the check for its name after saving
 * shows that the purchase has taken it over.
 */
async function buyFromNewSupplier(app: App) {
  await tap(app.screen, /^采购开单/)
  await tap(app.screen, '供应商')
  await button(app.window, '新增').last().click()
  await field(app.screen, '名称').fill('茶山合作社')
  await tap(app.screen, '保存')
  await expect(app.screen).toContainText('茶山合作社')
  await tap(app.screen, '添加商品')
  // Tea is bought by the 箱 (unit 1), so 2 means 40 斤; cake is bought by its only unit.
  for (const [name, unit, quantity] of [
    [TEA, 1, '2'],
    [CAKE, 0, '30'],
  ] as const) {
    await add(app, name, unit)
    await tap(rowOf(app.window, name), '数量')
    await app.dialog.getByRole('textbox').fill(quantity)
    await tap(app.dialog, '添加')
  }
  await tap(app.window, '选好了')
  await tap(lineOf(app, TEA), '商品操作')
  await choose(app, '改价/单位')
  // The price of a 箱 as it follows from 28 for a 斤. It is replaced by 543, so the total is 2 × 543
  // + 30 × 11.30 = 1,425.00.
  await app.window.getByText('¥560.00').click()
  await enterOnKeypad(app, '543')
  await tap(app.window, '确定')
  await expectPayable(app, '1,425.00')
  await tap(app.screen, /优惠\/付款/)
  await tap(app.window, '实付金额')
  await enterOnKeypad(app, '800')
  await tap(app.window, '采购')
  await tap(app.window, '不同步')
  // What is left unpaid becomes a debt to the supplier: 1,425 - 800 = 625.
  await expect(app.screen).toContainText('欠供应商 ¥625.00')
  await goHome(app)
}

async function sellOnCredit(app: App) {
  await openNewSale(app)
  await app.screen.getByLabel('客户名称').fill('周姐茶馆')
  // The name typed into the sale is carried to the client form, so saving there is enough, and the
  // app returns to the sale.
  await tap(app.screen, /新增客户/)
  await app.expectState('eventmenu.clientEdit')
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.saleEdit')
  await tap(app.screen, '添加商品')
  // The 箱 is added first and the loose 斤 below, which gives tea two lines in this sale. The return
  // later deletes the one in 箱.
  await add(app, TEA, 1)
  for (const [name, quantity] of [
    [TEA, '2.5'],
    [CAKE, '3.5'],
  ] as const) {
    await add(app, name)
    // The tea row has a quantity for each unit; the first is that of 斤.
    await button(rowOf(app.window, name), '数量').first().click()
    await enterOnKeypad(app, quantity)
  }
  await tap(app.window, '选好了')
  // 910 for the 箱, 2.5 × 45.5 = 113.75 for the loose tea and 3.5 × 18.8 = 65.80 for the cake.
  await expectDue(app, '1,089.55')
  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, /整单折扣/)
  await enterOnKeypad(app, '95')
  // The discount is rounded in each line: 45.5 becomes 43.23 and 18.8 becomes 17.86, and the lines
  // add up to 1,035.09. Taking 95% of the total at once would give 1,035.07.
  await expectDue(app, '1,035.09')
  await tap(app.window, /抹零/)
  await enterOnKeypad(app, '0.09')
  await tap(app.window, '实收金额')
  // After 0.09 is let off, 1,035 is due. Paying 500 leaves a debt of 535.
  await enterOnKeypad(app, '500')
  await tap(app.window, '出售')
  await expectSold(app)
}

async function receiveSome(app: App) {
  await tap(app.screen, '收款')
  await moneyField(app, '本次收款').fill('200.5')
  // The part let off settles debt just as the money does: 535 - 200.5 - 4.5 = 330. Only the 200.5
  // reaches the account.
  await moneyField(app, '优惠金额').fill('4.5')
  await chooseIn(app, '结算账户', '微信收款')
  await tap(app.window, '确认收款')
  await expectFigure(app, '期末欠款', '¥330.00')
  await app.pressBack()
  await expectSold(app)
}

async function takeSomeBack(app: App) {
  // Copying the sale brings its discounted prices along, so the goods go back at what the client
  // paid, not at the list price.
  await chooseFromMenu(app, '复制单据', '复制为退货单')
  await tap(lineOf(app, /箱/), '商品操作')
  await choose(app, '删除此商品')
  await tap(lineOf(app, TEA), '数量')
  await enterOnKeypad(app, '0.5')
  await tap(lineOf(app, CAKE), '数量')
  await enterOnKeypad(app, '1.5')
  await tap(app.screen, /优惠\/退款/)
  // No money is handed back. The value of the return comes off the debt instead: 330 - 48.20 =
  // 281.80.
  await tap(app.window, '未退')
  await tap(app.window, '退货')
  await expect(app.screen).toContainText('总欠款 ¥281.80')
}

/**
 * Taps one key for each character, the point included, so "4.5" is three taps before the
 * confirming button.
 */
async function typeEach(app: App, keys: string, confirm: string) {
  for (const key of keys) await tap(app.window, key)
  await tap(app.window, confirm)
}

/** The shop has only one warehouse yet, so the other is made on the way. */
async function moveToNewWarehouse(app: App) {
  await openFunction(app, '库存调拨')
  await tap(app.screen, '开调拨单')
  await tap(app.screen, /调入仓库/)
  await tap(app.window, '管理')
  await tap(app.screen, '新增仓库')
  await field(app.screen, '名称').fill('后院仓')
  await tap(app.screen, /^负责人/)
  await choose(app, '陈晨')
  await tap(app.screen, '保存')
  await app.answer('保存成功')
  await app.expectState('eventmenu.storeHouseList')
  // Saving leads to the list of warehouses. One step back from there the choice of a target is
  // still open, and now offers the new one.
  await app.pressBack()
  await choose(app, '后院仓')
  // The source is first set to the warehouse already chosen as the target, then to the other. The
  // order must still end as 总仓 → 后院仓, which is checked after it is booked.
  for (const name of ['后院仓', '总仓']) {
    await tap(app.screen, /调出仓库/)
    await choose(app, name)
    await expect(button(app.screen, /调出仓库/)).toContainText(name)
  }

  await tap(app.screen, '添加商品')
  await app.window.getByText(TEA).click()
  // Tea has a quantity for each unit, so the keypad is opened from the group of 斤 and the window
  // behind it confirmed as well. Cake has one unit, and its digits can be typed at once.
  await tap(app.window.getByRole('group', { name: '斤' }), '数量')
  await typeEach(app, '4.5', '确定')
  await tap(app.window, '确定')
  await app.window.getByText(CAKE).click()
  await typeEach(app, '6', '添加')
  await tap(app.window, '选好了')
  await tap(app.screen, '调拨')
  await expect(app.screen).toContainText('总仓 → 后院仓')
}

/**
 * Must follow the transfer, which is what put 4.5 tea and 6 cake on the books here.
 */
async function countThere(app: App) {
  await openFunction(app, '库存盘点')
  await tap(app.screen, '开盘点单')
  await tap(app.screen, /^仓库/)
  await choose(app, '后院仓')
  await tap(app.screen, '开始盘点')
  await tap(app.window, '添加商品')
  await app.window.getByText(TEA).click()
  await tap(app.window.getByRole('group', { name: '斤' }), '数量')
  await typeEach(app, '4', '确定')
  await tap(app.window, '确定')
  await app.window.getByText(CAKE).click()
  await typeEach(app, '7', '添加')
  await tap(app.window, '选好了')
  await finishCount(app)
  // Half a 斤 missing costs 0.5 × 27.20 = 13.60 and one cake too many brings 11.30, so the count
  // ends at a loss of 2.30.
  await expect(app.screen).toContainText('¥- 2.30')
}

/** The account is made on the way too, and stays when the warehouse is another shop's. */
async function payIntoNewAccount(app: App) {
  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, '结算账户')
  await tap(app.window, '管理')
  await tap(app.screen, '新增账户')
  await field(app.screen, '名称').fill('后院钱箱')
  await tap(app.screen, '保存')
  await app.answer('保存成功')
  await app.expectState('eventmenu.accountList')
  // Leads from the list of accounts back to the open choice, as with the new warehouse.
  await app.pressBack()
  await choose(app, '后院钱箱')
  await tap(app.window, '关闭')
}

async function sendByNewCarrier(app: App) {
  await goHome(app)
  await openNewSale(app)
  await chooseClient(app, '周姐茶馆')
  // The account is chosen before the warehouse is changed. The other way round, the check below
  // would not show that the choice outlives the change.
  await payIntoNewAccount(app)
  await tap(app.screen, '仓库 总仓')
  await choose(app, '后院仓')
  await expect(app.screen).toContainText('后院钱箱 实收')
  await addByTap(app, CAKE)
  // The tap on the goods adds one cake and this makes it two: 2 × 18.80 = 37.60, paid in full into
  // the new account.
  await tap(lineOf(app, CAKE), '增加')
  await tap(app.screen, /^发货方式/)
  await choose(app, '物流')
  await tap(app.window, /^物流公司/)
  await button(app.window, '新增').last().click()
  await field(app.screen, '名称').fill('顺达物流')
  await tap(app.screen, '保存')
  // Saving the carrier returns to the delivery window, which has stayed open for the number.
  await field(app.window, '物流单号').fill('SD1001')
  await tap(app.window, '确定')
  await tap(app.screen, '出售')
  await expectSold(app)
  await tap(app.screen, '查看快递单')
  await expect(app.screen.getByRole('listitem')).toContainText('周姐茶馆')
}

async function hireSalesperson(app: App) {
  await openFunction(app, '员工管理')
  await tap(app.screen, '新增员工')
  await field(app.screen, '姓名').fill('小满')
  await field(app.screen, '登录帐号').fill('xiaoman')
  await app.screen.getByLabel('登录密码').fill(PASSWORD)
  await app.screen.getByLabel('确认密码').fill(PASSWORD)
  await tap(app.screen, /^角色/)
  // The role decides what the next step may see: no profit, no purchase prices and no statistics.
  await choose(app, '销售员')
  await tap(app.window, '确定')
  await tap(app.screen, '保存')
  await app.answer('新增成功')
}

async function sellAsSalesperson(app: App) {
  await signInByHand(app, 'xiaoman', PASSWORD)
  await tap(app.window, '我知道了')
  const figures = app.screen.getByRole('region', { name: '经营数据' })
  await expect(figures).toContainText('销售额')
  // Waiting for the sales figure first matters. While the figures are still loading, a check for
  // missing text would pass without proving anything.
  await expect(figures).not.toContainText('毛利')
  await openNewSale(app)
  await chooseClient(app, '周姐茶馆')
  await addByTap(app, CAKE)
  await tap(app.screen, '出售')
  await expectSold(app)
  await goHome(app)
  await tap(app.screen.getByRole('navigation'), '商品')
  await expect(app.screen).toContainText('¥18.80')
  // The selling price above shows that the list has loaded, so the absence of purchase prices
  // means something here.
  await expect(app.screen).not.toContainText('采购 ¥')
  await tap(app.screen.getByRole('navigation'), '统计')
  await app.answer('权限不足')
}

async function expectReports(app: App) {
  await tap(app.screen.getByRole('navigation'), '统计')
  for (const [path, figures] of Object.entries(REPORTS)) {
    // A key without ">" leaves `tab` undefined, and the report is read as it opens.
    const [report, tab] = path.split('>')
    await app.screen.getByRole('button').filter({ hasText: report }).last().click()
    if (tab) await app.screen.getByText(tab, { exact: true }).first().click()
    await expectShown(app, figures, path)
    // Each report is left again for the tab of statistics, where the next one is looked up by its
    // name. The path is passed along above so that a failure can name its report.
    await app.pressBack()
    await app.expectState('eventmenu.statisticsTab')
  }
}

async function expectDebtsAndWarehouses(app: App) {
  await openFunction(app, '客户对账')
  await app.screen.getByText('周姐茶馆').click()
  await expectShown(app, '上期欠款 ¥0.00 | 期末欠款 ¥281.80')
  await app.screen.getByText('按单收款情况').click()
  // These are the sums after rounding off: 1,035 + 37.60 + 18.80 - 48.20 = 1,043.20, whereas the
  // sales figure of 1,043.08 leaves the amounts let off out of account. Paid at the counter were
  // 500 + 37.60 + 18.80 = 556.40, and 205 was settled later.
  await expectShown(app, '应收 ¥1,043.20 | 开单实收 ¥556.40 | 已核销 ¥205.00 | 尚欠 ¥281.80')
  await openFunction(app, '供应商对账')
  await expectShown(app, '应付合计 ¥625.00 | 茶山合作社 | ¥625.00')
  await openFunction(app, '库存查询')
  await tap(app.screen, '全部仓库')
  await choose(app, '后院仓')
  // The count left 4 tea and 7 cake, and the sale from here took 2 cake: 4 × 27.20 + 5 × 11.30 =
  // 165.30. The total of 9 adds 斤 and 盒 together.
  await expectShown(
    app,
    '库存总数（不含停用） 9 | 库存成本（不含停用） ¥165.30 | 明前龙井 | 4斤 | 桂花糕 | 5盒',
  )
}

test('a new shop’s first day, with a salesperson: every figure is as worked out by hand', async ({
  app,
}) => {
  // The whole day runs as one test, since no step can start without those before it, so it gets
  // three minutes.
  test.setTimeout(180_000)
  await register(app)
  await addGoods(app)
  await buyFromNewSupplier(app)
  await sellOnCredit(app)
  await receiveSome(app)
  await takeSomeBack(app)
  await moveToNewWarehouse(app)
  await countThere(app)
  await sendByNewCarrier(app)
  await hireSalesperson(app)
  await sellAsSalesperson(app)

  await signInByHand(app, PHONE, PASSWORD)
  const figures = app.screen.getByRole('region', { name: '经营数据' }).getByRole('definition')
  // Sales less returns; money received, 500 + 200.50 + 37.60 + 18.80; profit, 1,043.08 - 654.90;
  // and the net quantity, 22 tea and 5 cake. The owner sees the profit that was hidden from the
  // salesperson.
  await expect(figures).toHaveText(['¥1,043.08', '¥756.90', '¥388.18', '27'])
  await expectReports(app)
  await expectDebtsAndWarehouses(app)
})

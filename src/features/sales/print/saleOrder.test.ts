/*
 * Checks the paper of sales and returns as the text that `saleOrderPrintData` lays out.
 * `contextOf` makes the print settings and `paperOf` joins the text elements, so a case changes a
 * sample order or passes a bare reply through `toPrintableOrder` first. The clock of the context
 * and the sample order share `NOON`, which matters because the wording of debts depends on whether
 * the order is of the same day. Whole papers are compared as snapshots, single rules by patterns.
 */
import { describe, expect, test } from 'vitest'
import { DAY } from '@/foundation/core/time/clock'
import { getBytesLength } from '@/foundation/core/text/texts'
import type { PrintElement } from '@/foundation/plugins/printData'
import { emptySetting } from '@/domain/printing/settings/qrCodeRules'
import type { PrintTemplate } from '@/domain/printing/types'
import { ORDER_CODE } from '@/domain/printing/layout/qrCodes'
import type { PrintContext } from '@/domain/printing/layout/receipt'
import { type PrintableOrder, toPrintableOrder } from './printableOrder'
import { saleOrderPrintData } from './saleOrder'
import { sampleOrder } from './sampleOrder'
import { dealConfigData } from '@/domain/printing/layout/template'

/**
 * Months count from 0, so this is 8 March. It is local time, so the paper reads 12:00 in whatever
 * time zone the tests run.
 */
const NOON = new Date(2025, 2, 8, 12).getTime()
const USUAL_FIELDS = 'goodsName,goodsSpec,quantity,unit,truePrice,trueAmount,trueTotalAmount'

function contextOf(template?: Partial<PrintTemplate>): PrintContext {
  // Without a template `dealConfigData` gets undefined, which is the case of a company that has
  // none. The 48 is the width in bytes without a paper type; a template's own type overrides it,
  // as 58mm does with 32.
  return {
    ...dealConfigData(template && { orderType: 1, ...template }, 48),
    companyName: '华盛商行',
    pricePrecision: 2,
    currencySymbol: '¥',
    defaultFooter: 'TavrelCorvio iOS版',
    now: NOON,
    fields: [{ name: 'origin', cnName: '产地', isGoodsAttribute: true }],
  }
}

/** A template that prints every field on the given paper. */
const everyFieldOn = (templateType: string) => ({
  ...contextOf({ templateType }),
  // Stands after the spread to replace the template's own choice of fields.
  prints: () => true,
})

/**
 * Elements that are not text, such as the codes, add nothing here, so their test looks at the
 * elements themselves.
 */
const textOf = (elements: PrintElement[]) =>
  elements.map((element) => (element.type === 0 ? element.text : '')).join('')

/**
 * The default order is built anew for each call.
 */
const paperOf = (context: PrintContext, order = sampleOrder(1, NOON)) =>
  textOf(saleOrderPrintData(context, order))

/**
 * An order that strains the layout: a long name without spaces, a word of 120 wide letters after
 * an emoji, a line break in the remark, and figures wider than their columns. The second goods
 * line stays as in the sample.
 */
function unwieldyOrder(): PrintableOrder {
  const order = sampleOrder(1, NOON)
  order.order.clientName = '内蒙古自治区呼伦贝尔市新巴尔虎左旗嵯岗镇农牧民供销合作联合社第二门市部'
  order.order.remark = `🙂${'W'.repeat(120)}\n第二行`
  order.order.amountDue = 1234567890.12
  Object.assign(order.lines[0]!, {
    goodName: '特级初榨橄榄油礼盒装 Extra Virgin 750ml×2 西班牙原装进口中秋限定款',
    unitQuantity: 12345.678,
    price: 123456.7891,
    truePrice: 99999.9999,
    trueAmount: 1234567798.77,
  })
  return order
}

describe('a sale order', () => {
  test('prints every field on 80 mm without a template', () => {
    const order = sampleOrder(1, NOON)
    order.lines[0]!.attributes.origin = '千岛湖'
    order.lines[1]!.serialNos = ['SN1', 'SN2']
    // The figures hang together: 72.00 + 133.50 = 205.50 for the goods, − 10 + 5 − 0.50 = 200.00
    // due, − 150 paid = 50.00 owed, and with the former 300.00 that makes 350.00.
    expect(`\n${paperOf(contextOf(), order)}`).toMatchInlineSnapshot(`
      "
      华盛商行
      销售单

      单号：XS00000001        日期：2025-03-08 12:00
      客户：示例客户          电话：13800000000
      销售员：张三            制单人：李四
      仓库：总仓
      ------------------------------------------------
      商品         数量 单位  原价 折扣% 折后价   金额
      ------------------------------------------------
      A001/天然矿泉水
        550ml         2   箱 40.00    90  36.00  72.00
        换算：48瓶 主单位：瓶 主单位售价：¥2.00
        条码：6901234567892
        产地：千岛湖
      B012/薯片
        番茄味       30   袋  4.45   100   4.45 133.50
        条码：6909876543213
        批次：P0601
        序列号：SN1、SN2
        备注：轻拿轻放
      ------------------------------------------------
      合计数量                                48瓶30袋
      商品金额                                 ¥205.50
      优惠券                                   -¥10.00
      运费                                       ¥5.00
      抹零                                      -¥0.50
      ------------------------------------------------
      应收金额                                 ¥200.00
      大写                                    贰佰元整
      实收金额                                 ¥150.00
        现金                                   ¥150.00
      本单欠款                                  ¥50.00
      上次欠款                                 ¥300.00
      累计欠款                                 ¥350.00
      客户积分                                     128

      备注：下午三点前送到

      TavrelCorvio iOS版
      打印时间：2025-03-08 12:00:00
      由Tavrel提供打印技术支持

      "
    `)
  })

  test('prints the chosen fields on 58 mm, and no footer for an empty one', () => {
    const context = contextOf({
      templateType: '58mm',
      templateName: '华盛批发部',
      selectColumnNames: `${USUAL_FIELDS},unitConvert,unitConvertToMainUnitShowTotal`,
    })
    // 30袋 convert to 2箱6袋 at 12 to the 箱, and with the 2箱 of the first line the total is 4箱6袋. The
    // default footer of the context does not step in for a template without one.
    expect(`\n${paperOf(context)}`).toMatchInlineSnapshot(`
      "
      华盛批发部

      --------------------------------
      商品           数量  单价   金额
      --------------------------------
      天然矿泉水/550ml
                      2箱 36.00  72.00
      薯片/番茄味    30袋  4.45 133.50
        换算：2箱6袋
      --------------------------------
      换算合计                  4箱6袋
      应收金额                 ¥200.00

      由Tavrel提供打印技术支持

      "
    `)
  })

  test.each([
    ['58mm', 32],
    ['80mm', 48],
    ['110mm', 68],
    ['ep-basic trisection', 80],
  ])('on %s stays within %i bytes and keeps each amount whole and apart', (paper, width) => {
    const text = paperOf(everyFieldOn(paper), unwieldyOrder())
    // Equality also proves that the full width is used, not just kept to.
    expect(Math.max(...text.split('\n').map(getBytesLength))).toBe(width)
    // A figure that was broken over two lines, or that touched its neighbour, would not be found
    // as a piece of its own.
    expect(text.split(/\s+/)).toEqual(
      expect.arrayContaining(['12345.678', '123456.7891', '99999.9999', '1234567798.77']),
    )
    expect(text).toContain(' ¥1234567890.12\n')
    // The name wraps on narrow paper, so the line breaks are taken out before looking for its end.
    expect(text.replace(/\n/g, '')).toContain('农牧民供销合作联合社第二门市部')
    expect(text.includes('打印技术支持')).toBe(!paper.startsWith('ep-basic'))
  })

  test('gives each column of figures a tenth of wide paper', () => {
    // Each column is 8 bytes wide: six spaces and 箱, which counts as two, or three spaces and the
    // five of 40.00.
    expect(paperOf(everyFieldOn('ep-basic all'))).toMatch(
      / 2 {6}箱 {3}40.00 {6}90 {3}36.00 {3}72.00\n/,
    )
  })

  test('printed again after a payment says which debt is which', () => {
    // The order would leave 300 + 50 = 350 owed, but the account stands at −20. The paper
    // therefore dates both states, and prints the negative balance as 余额 without its sign.
    const order = { ...sampleOrder(1, NOON), account: { balance: -20, score: 0 } }
    expect(paperOf(contextOf(), order)).toMatch(
      /\[开单时]\n本单欠款 +¥50.00\n上次欠款 +¥300.00\n\[截至2025-03-08 12:00]\n累计余额 +¥20.00/,
    )
    // In state 9 the order's own debt is left out altogether.
    order.order.state = 9
    expect(paperOf(contextOf(), order)).not.toContain('本单欠款')
  })

  test('has neither been paid nor owed as a draft', () => {
    // State 1 makes the paper ignore the 4 paid, though both the order and its payments tell of
    // it.
    const order = { state: 1, trueTotalAmount: 9, alreadyPaid: 4 }
    const saleCombinedPays = [{ accountName: '现金', amount: 4 }]
    const text = paperOf(contextOf(), toPrintableOrder({ order, saleCombinedPays }, 1, []))
    expect(text).toMatch(/状态：草稿[^]*应收金额 +¥9.00/)
    expect(text).not.toMatch(/实收|现金|本单欠款/)
  })

  const YESTERDAY = NOON - DAY
  // Each row gives the order's facts, what was paid from the balance, the balance today and the
  // expected debts. Today's balance is in each case the former one plus the order's total, such as
  // −20 + 9 = −11. Paying from the balance does not change that sum, it only lowers what is still
  // asked for: 100 − 50 = 50. In the third row 65 is unpaid, but −50 + 65 leaves 15, so 15 is
  // asked for.
  test.each<[string, object, number, number, RegExp]>([
    [
      'paid from her balance leads from the former balance to the new one',
      { trueTotalAmount: 9, beforeBalance: -20 },
      9,
      -11,
      /余额支付 +¥9.00\n上次余额 +¥20.00\n累计余额 +¥11.00/,
    ],
    [
      'paid in part from her balance asks for the rest',
      { trueTotalAmount: 100, beforeBalance: -50 },
      50,
      50,
      /余额支付 +¥50.00\n本单欠款 +¥50.00\n上次余额 +¥50.00\n累计欠款 +¥50.00/,
    ],
    [
      'asks for no more than its client owed in all',
      { trueTotalAmount: 65, beforeBalance: -50 },
      0,
      15,
      /本单欠款 +¥15.00\n上次余额 +¥50.00\n累计欠款 +¥15.00/,
    ],
    [
      'owed on a later day may have been paid since, and another be owed',
      { trueTotalAmount: 65, businessTime: YESTERDAY },
      0,
      65,
      /\[开单时]\n本单欠款 +¥65.00\n上次余额 +¥0.00\n\[截至2025-03-08 12:00]\n累计欠款 +¥65.00/,
    ],
    [
      'that has not moved her balance needs no date for it',
      { trueTotalAmount: 0, beforeBalance: 5, businessTime: YESTERDAY },
      0,
      5,
      /上次欠款 +¥5.00\n累计欠款 +¥5.00/,
    ],
  ])('%s', (_, facts, fromBalance, banlance, debts) => {
    // The amount from the balance is sent twice, as the paid total and as a payment by that name,
    // so that the two agree.
    const reply = {
      order: { state: 2, alreadyPaid: fromBalance, ...facts },
      saleCombinedPays: [{ accountName: '余额支付', amount: fromBalance }],
      extraData: { banlance },
    }
    expect(paperOf(contextOf(), toPrintableOrder(reply, 1, []))).toMatch(debts)
  })

  test('prints from a bare reply, with the serial numbers of a goods item once', () => {
    const line = { goodsSn: 'A', goodName: '水', mainUnitName: '瓶', remark: null }
    const reply = {
      order: { trueTotalAmount: -100, otherCost: 5, wipeZero: 0.5, clientName: null },
      orderGood: [
        { ...line, unit: '箱', rate: 24, unitQuantity: 2, trueAmount: 96 },
        { ...line, skuProperty: '[{"vname":"大"}]', unit: '瓶', unitQuantity: 2, trueAmount: 4 },
      ],
      saleCombinedPays: null,
    }
    const order = toPrintableOrder(reply, 1, [{ goodsSn: 'A', serialNo: 'SN1' }])
    const text = paperOf(contextOf(), order)
    // 2箱 of 24 and 2瓶 are 50瓶. The amount due is 100 + 5 − 0.50 = 104.50, although the total was
    // sent as −100.
    expect(text).toMatch(/合计数量 +50瓶\n商品金额 +¥100.00[^]*应收金额 +¥104.50/)
    expect(text).toContain('水 大')
    // Both lines have the goods number A and the serial number names no line, so it must not
    // appear under each.
    expect(text.match(/SN1/g)).toHaveLength(1)
    expect(text).not.toMatch(/null|undefined|NaN|主单位售价|日期|累计|\[换/)
    // Lines that were sent without a type take that of the order.
    expect(toPrintableOrder(reply, 2, []).lines[0]?.type).toBe(2)
  })

  test.each([
    ['a line without a main unit in its own', { unit: '箱', rate: 24 }, '4箱'],
    [
      'by the name in the list of units',
      { unit: '箱', rate: 24, goodsUnitList: [{ unitName: '瓶', main: 1 }] },
      '96瓶',
    ],
  ])('counts %s', (_, line, total) => {
    // Without a known main unit the 4箱 are counted as they are. Once the list names 瓶 as the main
    // one, they become 4 × 24 = 96瓶.
    const orderGood = [{ ...line, goodName: '水', unitQuantity: 4, trueAmount: 4 }]
    const text = paperOf(contextOf(), toPrintableOrder({ order: {}, orderGood }, 1, []))
    expect(text).toMatch(new RegExp(`合计数量 +${total}\\n`))
  })

  test('prints each serial number under its own line, as of what came back and what went in exchange', () => {
    // Both lines share a goods number, so only `ordersDtId`, matched with the line's `id`, can
    // tell whose serial number it is.
    const orderGood = [1, 2].map((id) => ({ id, goodsSn: 'A' }))
    const serialNos = [1, 2].map((id) => ({ ordersDtId: id, goodsSn: 'A', serialNo: `SN${id}` }))
    const { lines } = toPrintableOrder({ order: {}, orderGood }, 2, serialNos)
    expect(lines.map((line) => line.serialNos)).toEqual([['SN1'], ['SN2']])
  })

  test('prints what the template had no chance to choose, but no extras', () => {
    // The fields that could be chosen. The goods number was offered and not chosen, so A001 stays
    // off. The specification and the amount due were not on offer, so they are printed.
    const offered = [
      { name: 'goodsName', cnName: '名称' },
      { name: 'goodsSn', cnName: '货号' },
    ]
    const template = { orderType: 1, selectColumnNames: 'goodsName' }
    const text = paperOf({ ...contextOf(), ...dealConfigData(template, 48, offered) })
    expect(text).toMatch(/\n天然矿泉水\/550ml[^]*应收金额 +¥200.00/)
    expect(text).not.toMatch(/A001|换算|主单位/)
  })

  test('hands the printer no control character from a name', () => {
    const order = sampleOrder(1, NOON)
    // ESC (1b) and GS (1d) begin commands on receipt printers, so a name holding them could change
    // how the rest is printed. Line breaks are control characters too and are removed before the
    // check.
    order.order.clientName = '甲\u001bp\u0000'
    order.lines[0]!.unit = '箱\u001d'
    order.lines[0]!.goodName = '水\u001b@'
    expect(paperOf(contextOf(), order).replace(/\n/g, '')).not.toMatch(/\p{Cc}/u)
  })

  test('prints its own link in place of the marker, and no empty or repeated code', () => {
    const qrCodes = {
      ...emptySetting(),
      enable: true,
      text: [ORDER_CODE, '', 'shop', 'shop'],
      qrCodedescrip: ['单据', '空', '店铺', '重复'],
    }
    // The codes come last on the paper, so `pop` gets them, or a text element when they are turned
    // off.
    const lastOf = (changes: object) =>
      saleOrderPrintData(
        { ...contextOf(), qrCodes: { ...qrCodes, ...changes } },
        sampleOrder(1, NOON),
      ).pop()
    // Of the four codes the marker becomes the order's link, and the empty and the repeated one go
    // together with their descriptions, which keeps both lists in step.
    const codes = { text: ['示例单据', 'shop'], qrCodedescrip: ['单据', '店铺'], num: 2 }
    expect(lastOf({})).toMatchObject({ type: 2, ...codes })
    expect(lastOf({ imgUrl: 'codes.png' })).toMatchObject({ type: 4, ...codes })
    expect(lastOf({ enable: false })).toMatchObject({ type: 0 })
  })

  test('of 300 lines is laid out in less than 100 ms', () => {
    const order = unwieldyOrder()
    // Repeats the two sample lines in turn. The old array is still read while the new one is
    // built, as the assignment comes last.
    order.lines = Array.from({ length: 300 }, (_, id) => order.lines[id % 2]!)
    // The processor's time, which other work on the machine does not lengthen.
    const timeOneRun = () => {
      const before = process.cpuUsage()
      paperOf(everyFieldOn('58mm'), order)
      // `cpuUsage` counts in microseconds, hence the division to get milliseconds.
      return process.cpuUsage(before).user / 1000
    }
    // The fastest of three runs counts, so that a first run slowed by warming up does not fail the
    // test.
    expect(Math.min(timeOneRun(), timeOneRun(), timeOneRun())).toBeLessThan(100)
  })
})

test('a return names what is paid back, and an anonymous client has no balance', () => {
  // The same amounts as in the sale, under the names of a return. Without an account the former
  // and the new balance are both left out.
  const text = paperOf(contextOf(), { ...sampleOrder(2, NOON), account: undefined })
  expect(text).toMatch(/销售退货单[^]*应退金额 +¥200.00[^]*实退金额 +¥150.00/)
  expect(text).not.toMatch(/上次|累计/)
})

/*
 * Draws labels for goods and delivers them as JSON text, either back to the caller or into the
 * cloud job queue. Once the number of labels is checked, drawingOf decides for the whole request
 * how to draw, from a stored template or from the user's basic settings, and returns a function
 * that turns values into a placed label. Each goods item then has its values gathered and its
 * label drawn once, and the result is repeated for the copies.
 */
import { placeLabel } from '@/domain/printing/labels/rules/geometry'
import {
  toLabelContent,
  toLabelSetting,
  USUAL_COLUMNS,
} from '@/domain/printing/labels/rules/labelSettings'
import type { GoodsInfo, LabelPrintSetting } from '@/domain/printing/labels/types'
import { printAmount } from '@/domain/printing/layout/receipt'
import { wrap } from '@/domain/printing/layout/text'
import { OrderType } from '@/foundation/core/constants/orderType'
import { type LabelMark, LEVEL, type PlacedLabel } from '@/foundation/plugins/labelData'
import { findGoodsBySn, readUnits } from '../../books/catalogue/read'
import { type Call, endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok, refuse } from '../../frame/replies'
import { readSetting } from '../../frame/settings'
import { queueCloudJobs } from '../cloudJobs'
import { storedTemplate } from './templates'

const MOST_LABELS = 1000

type Values = Record<string, string | undefined>

/** What each field of a label says of one goods item, in the unit that carries the code. */
function valuesOf(db: Database, { goodsSn, barCode }: GoodsInfo): Values {
  // One unknown item refuses the whole request, not just its own labels.
  const goods = findGoodsBySn(db, goodsSn ?? '') ?? refuse('商品不存在或已被删除')
  // The unit whose bar code was sent decides the unit name, price and code. Without a match the
  // goods' own unit, trade price and bar code are used.
  const unit = readUnits(db, [goods.id])(goods.id).find((one) => one.barCode === barCode)
  const specs = db.all<{ spec: string; name: string }>(
    `SELECT specs.name AS spec, specValues.name FROM skuSpecValues
    JOIN specs ON specs.id = skuSpecValues.propertyId JOIN specValues ON specValues.id = propertyValueId
    WHERE goodsId = ? ORDER BY specs.id`,
    goods.id,
  )
  const valueOf = (wanted: string) => specs.find(({ spec }) => spec === wanted)?.name
  // The stored attributes come first, so the names below replace an attribute with the same key,
  // even where the new value is undefined. The spec joins the values, as in 红/M, and falls back to
  // goods.specs when there are none.
  return {
    ...JSON.parse(
      db.value<string>('SELECT attributes FROM spus WHERE id = ?', goods.spuId) ?? '{}',
    ),
    goodsName: goods.originalName,
    goodsSn,
    color: valueOf('颜色'),
    size: valueOf('尺码'),
    spec: specs.map(({ name }) => name).join('/') || goods.specs,
    blandName: db.value<string>('SELECT name FROM brands WHERE id = ?', goods.blandId),
    unit: unit?.unitName ?? goods.unit,
    price:
      (readSetting<string>(db, 'currencySymbol') ?? '¥') +
      printAmount(unit?.salePrice ?? goods.tradePrice),
    barCode: unit?.barCode ?? goods.barCode,
  }
}

const PAPERS = { normal: [40, 30], cloth: [40, 50], '30*20': [30, 20] }
const CAPTIONS: Values = {
  goodsSn: '货号:',
  blandName: '品牌:',
  spec: '规格:',
  color: '颜色:',
  size: '尺码:',
  unit: '单位:',
  price: '售价:',
}
const ANCHORS = { left: 'start', center: 'middle', right: 'end' } as const
const MARGIN = 5

/** A line for each chosen field above the bars, in the largest type at which all of them fit. */
function basicLabel({ printObj, checkColumns }: LabelPrintSetting, values: Values): PlacedLabel {
  const { labelType, barCodeType, textAlign } = printObj
  // A diy label brings its own sides, and a type that PAPERS does not list gets the normal size.
  const sides =
    labelType === 'diy' ? [printObj.width, printObj.height] : (PAPERS[labelType] ?? PAPERS.normal)
  const [width = 0, height = 0] = sides.map((side) => Number(side) * LEVEL)
  const box = { left: MARGIN, width: width - 2 * MARGIN, angle: 0 }
  // The bars take a third of the height but at most 48: a height of 120 gives 40, and 240 gives
  // 48. Zero also tells the return below to leave them out.
  const barsHeight = checkColumns.includes('barCode') ? Math.min(48, height / 3) : 0
  const room = height - 2 * MARGIN - barsHeight

  // A field without a value leaves no line, so its caption never stands alone.
  const texts = checkColumns
    .filter((column) => column !== 'barCode' && values[column])
    .map((column) => `${CAPTIONS[column] ?? ''}${values[column]}`)
  // The limit for a line is counted in halves of the type size: a box 310 wide at size 14 gives
  // floor(620 / 14) = 44. Wrapping is redone for each size, since smaller type may need fewer
  // lines.
  const linesAt = (size: number) =>
    texts.flatMap((text) => wrap(Math.floor((2 * box.width) / size), text))
  // A line takes 1.15 times the type size. With room for 182, eleven lines at 14 need 177.1 and
  // fit, while twelve need 193.2, so 13 is tried and needs 179.4 if there are still twelve. When
  // even 6 is too large, 5 is taken without a further check.
  const fontSize =
    [14, 13, 12, 11, 10, 9, 8, 7, 6].find((size) => linesAt(size).length * size * 1.15 <= room) ?? 5
  const lineHeight = fontSize * 1.15

  const marks = linesAt(fontSize).map((text, row): LabelMark => ({
    ...box,
    top: MARGIN + row * lineHeight,
    height: lineHeight,
    kind: 'text',
    text,
    fontSize,
    lineHeight,
    anchor: ANCHORS[textAlign],
  }))
  // Stands on the bottom margin, exactly where the room for text ends: at height 240 the top is
  // 240 - 5 - 48 = 187, which is also 5 + 182.
  const bars: LabelMark = {
    ...box,
    top: height - MARGIN - barsHeight,
    height: barsHeight,
    kind: 'barcode',
    text: values.barCode ?? '',
    type: barCodeType,
    isReadable: true,
  }
  return { width, height, marks: barsHeight ? [...marks, bars] : marks }
}

/** The request carries no settings: they are the template's, or else the user's own. */
function drawingOf({ db, input, user }: Call): (values: Values) => PlacedLabel {
  // The template is read and parsed here, once for the request; the returned function only fills
  // in values. A param with no value draws as an empty string.
  if (input.number('orderType') === OrderType.customLabel) {
    const id = input.number('templateId') ?? refuse('请先选择要使用的模板')
    const content = toLabelContent(storedTemplate(db, id).jsonContent)
    return (values) => placeLabel('goods', content, (param) => String(values[param] ?? ''))
  }
  // The setting is looked up by user, so two users can get different labels for the same goods.
  const sql = `SELECT configValue FROM userConfig WHERE userId = ? AND configKey = 'labelPrintSetting'`
  const setting = toLabelSetting(db.value<string>(sql, user.id), USUAL_COLUMNS)
  return (values) => basicLabel(setting, values)
}

function commandsOf(call: Call): string {
  const { goodsInfos } = call.input.jsonWith<{ goodsInfos: GoodsInfo[] }>(
    { goodsInfos: [{ goodsSn: 'text', barCode: 'text', quantity: 'number' }] },
    'goodsInfos',
  )
  // A missing or negative quantity counts as 0 and a fraction is rounded down, so 2.7 gives 2
  // copies.
  const copiesOf = ({ quantity }: GoodsInfo) => Math.max(0, Math.floor(quantity) || 0)
  const count = goodsInfos.reduce((total, goods) => total + copiesOf(goods), 0)
  // The limit applies to the sum over all goods: 600 and 400 pass, 600 and 401 are refused. It is
  // checked before drawing, so an oversized request costs no queries here.
  if (count === 0 || count > MOST_LABELS) refuse(`试用环境一次可以打印1到${MOST_LABELS}张标签`)
  const draw = drawingOf(call)
  // fill puts the same label object in every slot, so a change to one copy would show in all. Its
  // argument is evaluated even for 0 copies, so unknown goods refuse the request at that quantity
  // too.
  const labels = goodsInfos.flatMap((goods) =>
    Array<PlacedLabel>(copiesOf(goods)).fill(draw(valuesOf(call.db, goods))),
  )
  return JSON.stringify({ labels })
}

/**
 * The commands are built while the arguments of queueCloudJobs are evaluated, so a refusal there
 * comes before the queue is touched.
 */
export const goodsLabelEndpoints = [
  endpoint('/cloudprint/barcode/zel/getPrinterCommand.ac', 'goodsManPrint', (call) =>
    ok({ cmdContent: commandsOf(call) }),
  ),
  endpoint('/cloudprint/barcode/zel/sendToPrinter.ac', 'goodsManPrint', (call) =>
    queueCloudJobs(call, {
      orderType: OrderType.customLabel,
      orderSn: '',
      cmdContent: commandsOf(call),
    }),
  ),
]

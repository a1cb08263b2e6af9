/*
 * Checks the label rules against worked figures: placing and scaling, editing on the paper,
 * reading and checking settings, choosing rows and matching printers. The cases call the rule
 * functions directly and compare plain results, with no shared state between them. Most elements
 * come from one helper that starts from a barcode and takes overrides. The pixel figures rest on
 * four pixels to the millimetre and ten pixels for the line of figures under the bars.
 */
import { expect, test } from 'vitest'
import { barsOf } from '@/foundation/widgets/paper/bars'
import type { LabelElement, LabelGoods } from '../types'
import { allowedPosition, extentOf, move, moveTo, ontoPaper, resize, turn } from './editing'
import { fitScale, getTextLevel, markOf, mmToPxByBarCode, sizeText, textOf } from './geometry'
import { noChoice, rebuilt, withCopies, withRows } from './labelChoice'
import {
  goodsQRCodeConfiguration,
  isEan13,
  modelOf,
  printObjProblem,
  qrCodeProblem,
  toLabelContent,
  toLabelSetting,
  toPrintObj,
  toQrCodeSetting,
} from './labelSettings'

/**
 * The members come last, so a test can replace even the kind and the position.
 */
const element = (members: Partial<LabelElement>): LabelElement => ({
  labelName: 'barcode',
  x: 10,
  y: 10,
  ...members,
})

// The corner is at 40, 40, the width is 160 and the depth is 40 + 10 = 50. At 180 degrees the left
// is 40 - 160 = -120 and the top 40 - 50 = -10.
test.each([
  ['ROTATION_0', 40, 40],
  ['ROTATION_90', -65, 95],
  ['ROTATION_180', -120, -10],
  ['ROTATION_270', -15, -65],
])('a barcode with %s is drawn at %i, %i', (rotation, left, top) => {
  expect(mmToPxByBarCode(element({ width: 40, height: 10, rotation }))).toMatchObject({
    left,
    top,
    height: 50,
  })
})

// For 160 by 240 the ratios are 1.875 and 1.25, and the smaller one decides.
test.each([
  [400, 200, 0.75],
  [160, 240, 1.25],
  [397, 200, 0.75],
])('a label of %i by %i fits 300 pixels at %f', (width, height, scale) => {
  expect(fitScale({ width, height }, { width: 300, height: 300 })).toBe(scale)
})

// A stored record without a document gets an empty one, so reading its size gives no error but an
// empty text.
test.each([
  ['{"document":{"width":40,"height":30}}', '40mm*30mm'],
  ['{}', ''],
])('the template %s names the size %j', (stored, text) => {
  expect(sizeText(toLabelContent(stored))).toBe(text)
})

// MUL_7 lies beyond the four listed levels and falls back to 9, the level for Chinese. An element
// with neither member gets 7.
test.each([
  ['MUL_2', 'SIMPLIFIED_CHINESE', 4],
  ['MUL_2', 'FONT_1', 3],
  ['MUL_7', 'SIMPLIFIED_CHINESE', 9],
  [undefined, undefined, 7],
])('%s in %s has the text level %i', (xMultiplication, font, level) => {
  expect(getTextLevel(element({ xMultiplication, font }))).toBe(level)
})

test('a field shows its name in the design and its value on paper', () => {
  const paramList = [
    { param: 'a', text: '甲', param_suffix: '/' },
    { param: 'b', text: '乙' },
  ]
  // There is no fieldName here, so the content serves as the name in the brackets.
  expect(textOf(element({ param: 'a', content: '甲', param_pre: '号:' }))).toBe('号:<甲>')
  expect(textOf(element({ paramList }))).toBe('<甲>/<乙>')
  expect(textOf(element({ paramList }), (param) => param.toUpperCase())).toBe('A/B')
})

// QR codes go in steps of 12 and stop with a message at 120 and at 12. A barcode of 1 keeps its
// size and gives a change, not a message.
test.each([
  ['qrcode', 108, 'large', { change: { width: 120, height: 120 } }],
  ['qrcode', 120, 'large', { message: '已经是最大值！' }],
  ['qrcode', 24, 'small', { change: { width: 12, height: 12 } }],
  ['qrcode', 12, 'small', { message: '已经最小值！' }],
  ['barcode', 1, 'small', { change: { width: 1, height: 1 } }],
  ['image', 25, 'small', { change: { width: 12, height: 12 } }],
] as const)('a %s of %i made %s', (labelName, side, way, outcome) => {
  expect(resize('package', element({ labelName, width: side, height: side }), way)).toEqual(outcome)
})

test('an element stays on its paper', () => {
  const paper = { width: 40, height: 12 }
  expect(move('package', paper, element({}), 'bottom')).toEqual({ message: '已经是最下了' })
  expect(move('package', paper, element({}), 'right')).toEqual({ change: { x: 11 } })
  expect(moveTo([0, 38], 'x', 39).message).toContain('已超出模板范围')
  // A position that is missing is refused just like one outside the range.
  expect(moveTo([0, 38], 'x').message).toContain('已超出模板范围')
})

/**
 * It has no width of its own, so its width comes from the text, which is the case the next two
 * tests need.
 */
const turnedName = element({
  labelName: 'text',
  rotation: 'ROTATION_90',
  param: 'goodsName',
  fieldName: '名称',
})

test.each(['白纱', '加厚雪尼尔提花遮光窗帘布 2.8米门幅 浅驼色'])(
  'a turned text prints where the design shows it: %s',
  (name) => {
    const printed = markOf('goods', turnedName, undefined, () => name)
    // Only the text may differ. If the width were measured from the printed name, the long name
    // would turn about another middle and land elsewhere.
    expect(printed).toEqual({ ...markOf('goods', turnedName), text: name })
  },
)

test.each([
  [0, 0],
  [55, 55],
])('a long turned text that is put at %i, %i can still be tapped', (x, y) => {
  const paper = { width: 60, height: 60 }
  const long = { ...turnedName, param_pre: '加厚雪尼尔提花遮光窗帘布', x, y }
  const extent = extentOf('goods', { ...long, ...allowedPosition('goods', paper, long) })
  // The start must lie above -1 and below 59 on paper of 60, on both axes, so the text never
  // begins beyond the far edge.
  for (const [start] of [extent.x, extent.y]) {
    expect(start).toBeGreaterThan(-1)
    expect(start).toBeLessThan(59)
  }
})

// An undefined gap in the change overwrites the usual 3, which is how the missing gap reaches the
// check. 111 and 151 are one past the limits, while 110 by 150 is still allowed.
test.each([
  [{ gap: 0 }, undefined],
  [{ gap: undefined }, '请检查 标签间隙'],
  [{ times: 0 }, '请检查 打印份数'],
  [{ labelType: 'diy', width: 111, height: 40 }, '标签宽度需要大于等于5小于等于110的整数'],
  [{ labelType: 'diy', width: 5, height: 151 }, '标签高度度需要大于等于5小于等于150的整数'],
  [{ labelType: 'diy', width: 110, height: 150 }, undefined],
] as const)('the settings %j have the problem %s', (change, problem) => {
  expect(printObjProblem({ ...toPrintObj(), ...change })).toBe(problem)
})

test('a gap of 0 holds for goods labels, but not for QR-code labels', () => {
  const stored = (gap: number) => JSON.stringify({ printObj: { gap } })
  // Goods settings keep a gap of 0 and replace only -1 by the usual 3.
  expect([0, -1].map((gap) => toLabelSetting(stored(gap), []).printObj.gap)).toEqual([0, 3])
  expect(toQrCodeSetting(stored(0)).printObj.gap).toBe(3)
  expect(qrCodeProblem({ qrCodeType: 'normal', gap: 0, times: 1 })).toBe('请检查标签间隙')
})

test('a QR-code label has the chosen texts, and no printer command among them', () => {
  // The escape and null characters must each come out as one space, as the expected texts below
  // show.
  const entry = { goodsName: '水\u001b@', goodsSn: 'A\u0000', goodsPrice: '¥2', goodsUrl: 'link' }
  const labelOf = (...columns: string[]) => goodsQRCodeConfiguration([entry], columns)[0]
  // The column is called price but the entry's member goodsPrice. The link is there whichever
  // columns are chosen.
  expect(labelOf('price')).toEqual({ str2: '¥2', goodsUrl: 'link' })
  expect(labelOf('goodsName', 'goodsSn')).toEqual({ title: '水 @', str1: 'A ', goodsUrl: 'link' })
})

test('a code that is no EAN-13 is never drawn as one', () => {
  // The second code has a wrong check digit and the third is one digit short.
  expect(['6901234567892', '6901234567891', '690123456789'].map(isEan13)).toEqual([
    true,
    false,
    false,
  ])
  expect(barsOf('6901234567892', 'EAN13')).not.toEqual(barsOf('6901234567892', '128'))
  // Asked for as EAN13, such codes must get the same bars as with 128.
  for (const code of ['6901234567891', '690123456789']) {
    expect(barsOf(code, 'EAN13')).toEqual(barsOf(code, '128'))
  }
  expect(barsOf('条码', '128')).toBeUndefined()
})

test('by stock, rows without stock or code are passed over, and typed copies last until a return', () => {
  const row = (id: number, currentNumber: number, barCode = 'code'): LabelGoods => ({
    id,
    currentNumber,
    barCode,
    goodsSn: '',
    name: '',
    unit: '',
    imgUrl: '',
  })
  const byStock = { printAsCurrentNum: true }
  const typed = withCopies(noChoice(), row(2, 0), 7)
  // Row 1 rounds 2.5 up to 3, and row 2 keeps the typed 7 despite its stock of 0. Row 3 would get
  // 0 labels and row 4 has no barcode, so neither is added.
  const all = withRows(typed, [row(1, 2.5), row(2, 0), row(3, 0), row(4, 9, '')], byStock)
  expect([...all.copies]).toEqual([
    [2, 7],
    [1, 3],
  ])
  // The rebuild forgets the typed 7, so row 2 counts as 0 by stock and drops out.
  expect(rebuilt(all, byStock).selectedItems).toEqual([row(1, 2.5)])
})

test("a printer's model is read from its own platform's names", () => {
  const types = [
    { nameForAndroid: 'GP', isNameEqualForAndroid: true, modelStrForAndroid: 'exact' },
    { nameForAndroid: 'GP', modelStrForAndroid: 'part' },
  ]
  // "GP-1" is not equal to "GP", so the exact entry is skipped and the partial one matches.
  // Neither entry has an IOS name, which gives an empty model.
  expect([modelOf(types, 'Android', 'GP-1'), modelOf(types, 'IOS', 'GP')]).toEqual(['part', ''])
})

test('a barcode that is added or turned stays on the paper', () => {
  const paper = { width: 40, height: 40 }
  const bars = element({ x: 2, y: 2, width: 32, height: 8 })
  expect(ontoPaper('goods', paper, bars)).toEqual({ x: 2, y: 2 })
  // The bars and their figures are 8 + 2.5 = 10.5 millimetres deep, so 29 is the last whole
  // position on paper of 40.
  expect(ontoPaper('goods', paper, { ...bars, y: 35 })).toEqual({ x: 2, y: 29 })
  // Turned by 90 degrees, the barcode reaches 10.5 millimetres to the left of its x, so x moves
  // from 2 to 11.
  expect(turn('goods', paper, bars).change).toEqual({ rotation: 'ROTATION_90', x: 11, y: 2 })
})

/*
 * Checks how the printed columns of a recognised table turn into goods fields. The cases follow a
 * column from its label in the first reply row, through the cutting of its text by bindings, to
 * the rules saved under that label. The builders default to key_1, so the texts to cut stand under
 * value_1.
 */
import { expect, it } from 'vitest'
import {
  applyMatchRules,
  type Binding,
  changeSort,
  type Column,
  columnsOf,
  findSeparatorFault,
  rulesToSave,
  withSavedRules,
} from './matchRules'

const field = (key: Binding['key'], label: string, more?: Partial<Binding>): Binding => ({
  key,
  label,
  ...more,
})
const name = (more?: Partial<Binding>) => field('goodsName', '商品名称', more)
const specs = (more?: Partial<Binding>) => field('propertyName', '规格', more)
const column = (bindAttrs: Binding[], label = '品名', key = 'key_1'): Column => ({
  label,
  key,
  value: '',
  bindAttrs,
})

it('lists the labels of the first row in its order, with their texts as samples', () => {
  const first = {
    goodsName: '茶',
    key_2: '品名',
    value_2: '绿茶',
    orderKey_1: '客户',
    orderValue_1: '我',
  }
  expect(columnsOf([first, { value_2: '红茶' }])).toEqual([
    { label: '品名', key: 'key_2', value: '绿茶', bindAttrs: [] },
    { label: '客户', key: 'orderKey_1', value: '我', bindAttrs: [] },
  ])
  expect(columnsOf([{ value_1: '绿茶' }])).toEqual([])
})

// In 衬衫| 红色， M the bar cuts first, then the Chinese comma splits the rest, and the trimmed names
// join as 红色/M. Type 4 is a slash, which 绿茶 lacks, so goodsSn gets an empty text.
it.each<[string, Binding[], string, object]>([
  ['a whole column', [name()], ' 绿茶 ', { goodsName: '绿茶' }],
  [
    'parts at the first separator, the last taking the rest',
    [name({ separatorType: 1 }), field('remark', '备注')],
    '绿茶 特级 散装',
    { goodsName: '绿茶', remark: '特级 散装' },
  ],
  [
    'specs at their own separator',
    [name({ separatorType: 3, customSeparator: '|' }), specs({ innerSeparatorType: 2 })],
    '衬衫| 红色， M',
    { goodsName: '衬衫', propertyName: '红色/M' },
  ],
  [
    'everything to the first field where its separator is missing',
    [name({ separatorType: 4 }), field('goodsSn', '货号')],
    '绿茶',
    { goodsName: '绿茶', goodsSn: '' },
  ],
])('reads %s', (_what, bindings, text, expected) => {
  const [row] = applyMatchRules(
    [{ value_1: text, quantity: '约5', price: '12.5' }],
    [column(bindings)],
  )
  expect(row).toMatchObject({ ...expected, quantity: '', price: 12.5 })
})

// The last binding takes the rest of the text, so a lone goodsName needs no separator, while
// propertyName needs an inner one even there. A blank custom separator counts as missing.
it.each<[Binding[], string | undefined]>([
  [[], undefined],
  [[name()], undefined],
  [[name(), field('goodsSn', '货号')], '请选择"品名"字段中"商品名称"的间隔符号'],
  [
    [name({ separatorType: 3, customSeparator: ' ' }), field('goodsSn', '货号')],
    '请输入"品名"字段中"商品名称"的自定义间隔符号',
  ],
  [[specs()], '请选择"品名"字段中"规格"的规格间隔符号'],
  [[specs({ innerSeparatorType: 3 })], '请输入"品名"字段中"规格"的自定义规格间隔符号'],
])('finds the missing separator of %j', (bindings, fault) => {
  expect(findSeparatorFault([column(bindings)])).toBe(fault)
})

it('takes the separators of fields that change places', () => {
  const bindings = [name({ separatorType: 1 }), specs({ innerSeparatorType: 2 })]
  expect(changeSort(bindings, 'propertyName', 'up')).toEqual([specs(), name()])
  // Nothing stands above the first place, so the same array comes back, not a copy.
  expect(changeSort(bindings, 'goodsName', 'up')).toBe(bindings)
})

it('saves each field of a label once, clears a label that lost its fields, and finds all again', () => {
  const columns = [
    column([name({ separatorType: 1 }), specs({ innerSeparatorType: 4 })]),
    column([name({ separatorType: 1 })], '品名', 'key_2'),
    column([], '条码', 'key_3'),
    column([], '新列', 'key_4'),
  ]
  // The two 品名 columns give three rules, and the repeated goodsName drops out. 条码 was saved before
  // and gets an empty rule, while 新列 was not and gets none.
  const rules = rulesToSave(columns, ['条码', '品名'])
  expect(rules.map((rule) => [rule.fieldName, rule.bindFieldName])).toEqual([
    ['品名', 'goodsName'],
    ['品名', 'propertyName'],
    ['条码', ''],
  ])
  // The empty rule of 条码 names no known field, so it yields no binding.
  const found = withSavedRules([column([]), column([], '条码')], rules)
  expect(found.map(({ bindAttrs }) => bindAttrs)).toMatchObject([columns[0]?.bindAttrs ?? [], []])
})

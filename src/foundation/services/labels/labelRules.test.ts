/*
 * Checks how `readLabel` takes name, goods number and price out of a label's lines, with the
 * built-in captions first and published ones after.
 */
import { expect, it } from 'vitest'
import { readLabel, rulesOf } from './labelRules'

it.each([
  ['品名：纯棉T恤|货号：TX2608|零售价：￥1,299.00', '纯棉T恤', 'TX2608', '1299.00'],
  ['品 名|羊毛 围巾|款号：ＷＪ－０１ 颜色：红', '羊毛 围巾', 'WJ-01', ''],
  ['品名：袜子 货号：W1|RMB 9.9元', '袜子', 'W1', '9.9'],
  ['品名：|货号：A1', '', 'A1', ''],
  ['¥59', '', '', '59'],
  ['零售价：15,8元', '', '', '15.8'],
  ['零售价：1，234，567。5', '', '', '1234567.5'],
  ['售价 1.299,00', '', '', ''],
  ['合格证|100%棉', '', '', ''],
])('reads %s', (label, name, goodsSn, retailPrice) => {
  expect(readLabel(label.split('|'), rulesOf(undefined))).toEqual({ name, goodsSn, retailPrice })
})

// `name` is published here as bare text rather than a list, so `rulesOf` falls back to the
// built-in captions for that field alone.
it('takes published captions, and the built-in ones where those are unsound', () => {
  const rules = rulesOf({ goodsSn: ['Art.'], name: '品名' })
  expect(readLabel(['Art. 77', '品名:帽'], rules)).toMatchObject({ goodsSn: '77', name: '帽' })
})

/*
 * Checks the two rules behind an exception report: which message, if any, stops a draft, and how
 * found goods are split into name and specs.
 */
import { expect, it } from 'vitest'
import { actualGoodsOf, type ReportDraft, reportProblem } from './report'

const goods = { goodsSn: 'A1', goodsName: '薯片', skuProperty: '' }

// A missing number counts as 0 and so is out of range. Type 3 may repeat the booked 8, since other
// goods were found, and 7.5 passes because fractions are allowed.
it.each<[ReportDraft, string | undefined]>([
  [{}, '请选择异常类型'],
  [{ type: 3, number: 5 }, '请选择实际商品'],
  [{ type: 1 }, '实际数量可输入范围为1~999'],
  [{ type: 2, number: 1000 }, '实际数量可输入范围为1~999'],
  [{ type: 2, number: 8 }, '数量与系统一致，无需提报'],
  [{ type: 3, number: 8, goods }, undefined],
  [{ type: 2, number: 7.5 }, undefined],
  [{ type: 4 }, undefined],
])('%j, with 8 in the books: %s', (draft, problem) => {
  expect(reportProblem(draft, 8)).toBe(problem)
})

it.each([
  [undefined, '衬衫 红/M', '衬衫 红/M', ''],
  ['[{"vname":"红"},{"vname":"M"}]', '衬衫 红/M', '衬衫', '红 | M'],
  ['[{"vname":""}]', '衬衫', '衬衫', ''],
])('names the goods that were found: %s', (skuProperty, name, goodsName, specs) => {
  const found = actualGoodsOf({ goodsSn: 'A1', name, skuProperty })
  expect(found).toEqual({ goodsSn: 'A1', goodsName, skuProperty: specs })
})

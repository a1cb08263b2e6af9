import { parseSkuProperty } from '@/domain/goods/rules/skuName'
import { spuNameOf } from '@/domain/lines/rules/specTree'
import type { ExceptionReport } from '../types'

const OTHER_GOODS = 3

/** A report's `handleStatus`, once it can no longer be changed. */
export const HANDLED = 1

/** What can be wrong with a row. The first three tell what was really found. */
export const REPORT_TYPES = [
  { value: 1, text: '实物比系统多' },
  { value: 2, text: '实物比系统少' },
  { value: OTHER_GOODS, text: '实物是其他商品' },
  { value: 4, text: '商品破损' },
]

export const hasActualGoods = (type?: number) => type === OTHER_GOODS
export const hasActualNumber = (type?: number) => !!type && type <= OTHER_GOODS

export interface ActualGoods {
  goodsSn: string
  goodsName: string
  skuProperty: string
}

export interface ReportDraft {
  type?: number
  goods?: ActualGoods
  number?: number
}

/** What keeps a report from being sent, in the order in which the user fills it in. */
export function reportProblem(
  { type, goods, number = 0 }: ReportDraft,
  currentNumber?: number,
): string | undefined {
  if (!type) return '请选择异常类型'
  if (hasActualGoods(type) && !goods) return '请选择实际商品'
  if (!hasActualNumber(type)) return undefined
  if (number < 1 || number > 999) return '实际数量可输入范围为1~999'
  const isAsBooked = !hasActualGoods(type) && number === currentNumber
  return isAsBooked ? '数量与系统一致，无需提报' : undefined
}

/** Goods with specs are named without them, and the specs stand beside. */
export function actualGoodsOf(item: {
  goodsSn: string
  name: string
  skuProperty?: string
}): ActualGoods {
  const { goodsSn, name, skuProperty } = item
  if (!skuProperty) return { goodsSn, goodsName: name, skuProperty: '' }
  const values = parseSkuProperty(skuProperty).map(({ vname }) => vname)
  return {
    goodsSn,
    goodsName: spuNameOf({ name, skuProperty }),
    skuProperty: values.filter(Boolean).join(' | '),
  }
}

/** "实物比系统少：5", beside the row that it is about. */
export function reportText({ type, actualNumber, actualGoodsName }: ExceptionReport): string {
  const name = REPORT_TYPES.find(({ value }) => value === type)?.text ?? '异常'
  const found = [hasActualGoods(type) && actualGoodsName, hasActualNumber(type) && actualNumber]
  return [name, found.filter(Boolean).join(' × ')].filter(Boolean).join('：')
}

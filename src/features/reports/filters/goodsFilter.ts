import { brandFilter, categoryFilter, type FilterCategory } from '@/domain/goods/pickers'
import type { OpenPeriod } from '@/foundation/widgets'

/** What narrows a report to some goods. */
export interface GoodsFilters {
  created?: OpenPeriod
  updated?: OpenPeriod
  category?: FilterCategory | null
  brand?: { id: number; name: string } | null
  isOnSale?: 0 | 1
  specs?: string
  remark?: string
}

/** A range of days of which both ends or none are chosen. */
export const dateRange = <Key extends string>(key: Key, label: string) =>
  ({
    kind: 'period',
    key,
    label,
    ...{ openEnded: true, untilToday: true, refuses: true, presets: [] },
    check: ({ begin, end }: OpenPeriod) =>
      !begin === !end ? undefined : '开始时间和结束时间必须同时填写！',
  }) as const

export const goodsFields = [
  categoryFilter('category'),
  brandFilter('brand'),
  {
    kind: 'chips',
    key: 'isOnSale',
    label: '商品状态',
    options: [
      { value: undefined, text: '全部' },
      { value: 1, text: '已启用' },
      { value: 0, text: '已停用' },
    ],
  },
  { kind: 'text', key: 'specs', label: '规格型号' },
  { kind: 'text', key: 'remark', label: '商品备注' },
  dateRange('created', '商品创建时间'),
  dateRange('updated', '商品更新时间'),
] as const

/** The goods fields that a text is matched against. */
export const GOODS_SEARCH = {
  placeholder: '名称/货号/条码/规格',
  fields: [
    { value: 'goodsName', text: '名称' },
    { value: 'goodsSn', text: '货号' },
    { value: 'barCode', text: '条码' },
    { value: 'skuProperty', text: '规格' },
  ],
}

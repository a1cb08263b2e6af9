import { brandFilter, categoryFilter } from '@/domain/goods/pickers'
import { showGoodImage } from '@/domain/goods/showGoodImage'
import type { FilterCategory } from '@/domain/goods/types/list'
import { supplierFilter } from '@/features/suppliers/pickers/suppliers'
import type { SupplierChoice } from '@/features/suppliers/types'
import { toastShow } from '@/foundation/platform'
import { type OpenPeriod, refuseReversed } from '@/foundation/widgets'

/** What narrows a report to some goods. */
export interface GoodsFilters {
  created?: OpenPeriod
  updated?: OpenPeriod
  category?: FilterCategory | null
  brand?: { id: number; name: string } | null
  isOnSale?: 0 | 1
  specs?: string
  remark?: string
  supplier?: SupplierChoice
}

/** A range of days of which both ends or none are chosen. */
export const dateRange = <Key extends string>(key: Key, label: string) =>
  ({
    kind: 'period',
    key,
    label,
    openEnded: true,
    untilToday: true,
    refuses: true,
    presets: [],
    check: ({ begin, end }: OpenPeriod) =>
      !begin === !end ? undefined : '开始时间和结束时间必须同时填写！',
  }) as const

export const enabledFilter = <Key extends string>(key: Key, label: string) =>
  ({
    kind: 'chips',
    key,
    label,
    options: [
      { value: undefined, text: '全部' },
      { value: 1, text: '已启用' },
      { value: 0, text: '已停用' },
    ],
  }) as const

export const goodsState = enabledFilter('isOnSale', '商品状态')

const kinds = [categoryFilter('category'), brandFilter('brand')] as const
const facts = [
  goodsState,
  { kind: 'text', key: 'specs', label: '规格型号' },
  { kind: 'text', key: 'remark', label: '商品备注' },
  dateRange('created', '商品创建时间'),
  dateRange('updated', '商品更新时间'),
] as const

export const goodsFields = [...kinds, ...facts] as const
export const goodsAndSupplierFields = [...kinds, supplierFilter('supplier'), ...facts] as const

/** For a range of update times whose ends may be picked in any order. */
export const updatedProblem = refuseReversed('商品更新时间开始时间不能大于结束时间！')

export const orderDatesProblem = refuseReversed('订单日期开始时间不能大于结束时间！')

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

/** By goods with all their specs, or each spec for itself. The reports number the two differently. */
export const dimensionFilter = (bySpu: string, bySku: string) =>
  ({
    kind: 'chips',
    key: 'dimension',
    label: '维度',
    options: [
      { value: bySpu, text: '按商品' },
      { value: bySku, text: '按单品' },
    ],
  }) as const

interface PicturedRow {
  goodsId?: number | null
  spuId?: number | null
  skuEnable?: number | null
}

/** The pictures of a goods item: of all its specs where the row stands for them all. */
export function showRowPictures({ goodsId, spuId, skuEnable }: PicturedRow, isBySku: boolean) {
  const isWhole = !isBySku && skuEnable === 1
  if (isWhole ? !spuId : !goodsId) return toastShow('无法获取图片信息')
  return showGoodImage({ goodId: goodsId ?? 0 }, isWhole && spuId ? { spuId } : {})
}

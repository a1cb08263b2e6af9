/*
 * Builds the filter that the goods lists of a document share, and turns its values into the fields
 * of a goods query. The document's picker policy and the list's model decide whether the two stock
 * switches are offered and whether their last state is kept on the device. Where it is kept, it is
 * read once at the start and written again after each accepted opening.
 */
import { remembered } from '@/foundation/core/remembered'
import { pickBrand } from '@/domain/goods/pickers'
import type { Brand } from '@/domain/goods/types'
import { type NumberRange, useFilters } from '@/foundation/widgets'
import { MUL_SPEC_DATA, type SelectModel } from '../preferences'
import type { LinePolicy } from '../rules/policy'
import type { GoodsQuery } from '../search/types'

const { SINGLE_MODEL, GOOD_MODEL } = MUL_SPEC_DATA

/** What the lists need to know of their document. */
export type ListPolicy = Pick<LinePolicy, 'picker' | 'source'>

interface CommodityFilter {
  specs?: string
  remark?: string
  salesPrice?: NumberRange
  catBrand?: Brand | null
  zeroNumber?: boolean
  existsNumber?: boolean
}

/** The filter that all lists of goods for a document share. */
export function useCommodityFilter(model: SelectModel, { picker }: ListPolicy) {
  const { isClassic, stockSwitchPage = 1, hasPlainLists } = picker
  // Plain lists get no stock switches; a classic picker has them only in the single model, any
  // other picker in every model.
  const hasSwitches = !hasPlainLists && (!isClassic || model === SINGLE_MODEL)
  const filters = useFilters<CommodityFilter>(
    () => ({}),
    () => [
      { kind: 'text', key: 'specs', label: '规格型号' },
      { kind: 'text', key: 'remark', label: '备注' },
      {
        kind: 'picker',
        key: 'catBrand',
        label: '品牌',
        pick: (brand) =>
          pickBrand({ selectedId: brand?.id, isShowAllItem: true, toastsEmpty: isClassic }),
        text: (brand) => brand.name,
      },
      { kind: 'range', key: 'salesPrice', label: '销售价' },
      hasSwitches && { kind: 'switch', key: 'zeroNumber', label: '不看零库存' },
      hasSwitches && { kind: 'switch', key: 'existsNumber', label: '只看有库存' },
    ],
  )
  if (model === GOOD_MODEL || isClassic) return filters

  const lastOf = (name: string) =>
    remembered(`sale_goods_search_${name}_${stockSwitchPage}`, { for: 'device', as: ['1', '0'] })
  const [zero, exists] = [lastOf('zero_number'), lastOf('exists_number')]
  // A remembered "off" is set as undefined, so it looks the same as a switch that was never
  // touched.
  filters.set({ zeroNumber: zero.value || undefined, existsNumber: exists.value || undefined })

  async function open() {
    // A dismissed filter leaves the remembered switches as they were.
    if (!(await filters.open())) return false
    zero.value = !!filters.values.value.zeroNumber
    exists.value = !!filters.values.value.existsNumber
    return true
  }
  return { ...filters, open }
}

/**
 * `specs` and `remark` go through under their own names. With `zeroNumber` on and `existsNumber`
 * unset the query gets 1, 0 and the stock field; with both off it gets 0, 0 and no stock field.
 */
export function filterQuery(
  { salesPrice, catBrand, zeroNumber, existsNumber, ...plain }: CommodityFilter,
  stockField: GoodsQuery['stockField'],
): GoodsQuery {
  return {
    ...plain,
    zeroNumber: zeroNumber ? 1 : 0,
    existsNumber: existsNumber ? 1 : 0,
    blandId: catBrand?.id,
    minSalesPrice: salesPrice?.min,
    maxSalesPrice: salesPrice?.max,
    stockField: zeroNumber || existsNumber ? stockField : undefined,
  }
}

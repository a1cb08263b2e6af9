/*
 * Gives the goods picker of a batch share its filters: the shop's goods fields with three labels
 * to choose from, then chips for the shelf state, starting from `noSelectionFilters`.
 */
import { shopGoodsFields } from '@/features/shop/pickers/filterFields'
import { useFilters } from '@/foundation/widgets'
import { noSelectionFilters, type SelectionFilters } from '../../rules/goodsSelection'

const FIELDS = shopGoodsFields([
  { value: 'isBest', text: '精品' },
  { value: 'isHot', text: '热卖' },
  { value: 'isNew', text: '新品' },
])

const SHELF = [
  { value: 1, text: '已上架' },
  { value: 0, text: '未上架' },
] as const

export const useSelectionFilters = () =>
  useFilters<SelectionFilters>(noSelectionFilters, () => [
    ...FIELDS,
    { kind: 'chips', key: 'isOnSale', label: '上架状态', options: SHELF },
  ])

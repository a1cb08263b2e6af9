import { pickBrand } from '@/domain/goods/pickers'
import { pickFreight } from '@/features/shop/pickers/freight'
import { VISIBLE_LEVELS } from '@/features/shop/rules/shopGoodsQuery'
import { useFilters } from '@/foundation/widgets'
import { noSelectionFilters, type SelectionFilters } from '../../rules/goodsSelection'

const LABELS = [
  { value: 'isBest', text: '精品' },
  { value: 'isHot', text: '热卖' },
  { value: 'isNew', text: '新品' },
] as const

export const useSelectionFilters = () =>
  useFilters<SelectionFilters>(noSelectionFilters, () => [
    {
      kind: 'picker',
      key: 'bland',
      label: '品牌',
      pick: (current) => pickBrand({ selectedId: current?.id }),
      text: ({ name }) => name,
    },
    {
      kind: 'picker',
      key: 'templet',
      label: '运费模板',
      pick: pickFreight,
      text: ({ templetName }) => templetName,
    },
    { kind: 'chips', key: 'label', label: '商品标签', options: LABELS },
    { kind: 'chips', key: 'visibleLevel', label: '可见权限', options: VISIBLE_LEVELS },
    {
      kind: 'chips',
      key: 'isOnSale',
      label: '上架状态',
      options: [
        { value: 1, text: '已上架' },
        { value: 0, text: '未上架' },
      ],
    },
    {
      kind: 'chips',
      key: 'isFlashSale',
      label: '秒杀活动',
      options: [
        { value: 1, text: '参与秒杀' },
        { value: 2, text: '未参与' },
      ],
    },
    {
      kind: 'chips',
      key: 'isBindVideo',
      label: '商品视频',
      options: [
        { value: 1, text: '已绑定' },
        { value: 0, text: '未绑定' },
      ],
    },
    { kind: 'range', key: 'price', label: '销售价' },
  ])

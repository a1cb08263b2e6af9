import type { Ref } from 'vue'
import { pickBrand, pickCategory } from '@/domain/goods/pickers'
import { useFilters } from '@/foundation/widgets'
import { pickFreight } from '../pickers/freight'
import {
  GOODS_TYPES,
  noShopGoodsFilters,
  type ShopGoodsFilters,
  VISIBLE_LEVELS,
} from '../rules/shopGoodsQuery'
import type { ShopLabel } from '../shopLabels'

const yesOrNo = (yes: string, no: string) => [
  { value: 1 as const, text: yes },
  { value: 0 as const, text: no },
]

export const useShopGoodsFilters = (labels: Readonly<Ref<ShopLabel[]>>) =>
  useFilters<ShopGoodsFilters>(noShopGoodsFilters, () => [
    {
      kind: 'picker',
      key: 'category',
      label: '分类',
      pick: (current) => pickCategory({ selectedId: current?.id, isShowAllItem: true }),
      text: ({ name }) => name,
    },
    {
      kind: 'picker',
      key: 'bland',
      label: '品牌',
      pick: (current) => pickBrand({ selectedId: current?.id }),
      text: ({ name }) => name,
    },
    {
      kind: 'chips',
      key: 'goodsState',
      label: '商品状态',
      options: [
        { value: 1, text: '启用' },
        { value: 2, text: '停用' },
      ],
    },
    { kind: 'chips', key: 'label', label: '商品标签', options: labels.value },
    { kind: 'chips', key: 'visibleLevel', label: '可见权限', options: VISIBLE_LEVELS },
    {
      kind: 'picker',
      key: 'templet',
      label: '运费模板',
      pick: pickFreight,
      text: ({ templetName }) => templetName,
    },
    { kind: 'chips', key: 'isVirtual', label: '商品类型', options: GOODS_TYPES },
    {
      kind: 'chips',
      key: 'isBindVideo',
      label: '商品视频',
      options: yesOrNo('已绑定', '未绑定'),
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
    { kind: 'range', key: 'price', label: '销售价' },
    {
      kind: 'chips',
      key: 'weightIsNull',
      label: '重量',
      options: [{ value: 1, text: '未录入重量' }],
    },
    {
      kind: 'range',
      key: 'weight',
      label: '重量（千克）',
      places: 3,
      problem: '输入的重量数据第一个数不能大于第二个数！',
    },
  ])

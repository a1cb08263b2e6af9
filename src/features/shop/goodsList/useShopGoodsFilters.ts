/*
 * Describes the filter panel of the shop goods list: category, the shared shop goods fields,
 * state, type, and weight as missing or as a range. The descriptions are handed to useFilters
 * together with the empty filter values, and each key names the filter it fills.
 */
import type { Ref } from 'vue'
import { pickCategory } from '@/domain/goods/pickers'
import { useFilters } from '@/foundation/widgets'
import { shopGoodsFields } from '../pickers/filterFields'
import { GOODS_TYPES, noShopGoodsFilters, type ShopGoodsFilters } from '../rules/shopGoodsQuery'
import type { ShopLabel } from '../shopLabels'

/**
 * The fields come from a function that reads the labels when it is called, so labels that arrive
 * later can still appear.
 */
export const useShopGoodsFilters = (labels: Readonly<Ref<ShopLabel[]>>) =>
  useFilters<ShopGoodsFilters>(noShopGoodsFilters, () => [
    {
      kind: 'picker',
      key: 'category',
      label: '分类',
      // Opens at the category chosen before; without one there is no selected id.
      pick: (current) => pickCategory({ selectedId: current?.id, isShowAllItem: true }),
      text: ({ name }) => name,
    },
    ...shopGoodsFields(labels.value),
    {
      kind: 'chips',
      key: 'goodsState',
      label: '商品状态',
      options: [
        { value: 1, text: '启用' },
        { value: 2, text: '停用' },
      ],
    },
    { kind: 'chips', key: 'isVirtual', label: '商品类型', options: GOODS_TYPES },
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

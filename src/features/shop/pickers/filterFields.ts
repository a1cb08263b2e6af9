/*
 * Describes the filter fields for the goods of the micro-shop as data: pickers, chips and a price
 * range. The chip values differ by field, as not taking part in a flash sale is 2 but having no
 * video is 0, so 0 must not be read as nothing chosen. The closing "as const" keeps the keys and
 * kinds as literal types.
 */
import { pickBrand } from '@/domain/goods/pickers'
import type { Brand } from '@/domain/goods/types'
import { VISIBLE_LEVELS } from '../rules/shopGoodsQuery'
import type { ShopLabel } from '../shopLabels'
import type { DeliveryFeeTemplet } from '../types'
import { pickFreight } from './freight'

/** What narrows down the goods of the micro-shop wherever they are listed. */
export const shopGoodsFields = (labels: readonly ShopLabel[]) =>
  [
    {
      kind: 'picker',
      key: 'bland',
      label: '品牌',
      // The picker gets only the id, or undefined while no brand is chosen.
      pick: (current: Brand | null) => pickBrand({ selectedId: current?.id }),
      text: ({ name }: Brand) => name,
    },
    {
      kind: 'picker',
      key: 'templet',
      label: '运费模板',
      pick: pickFreight,
      text: ({ templetName }: DeliveryFeeTemplet) => templetName,
    },
    { kind: 'chips', key: 'label', label: '商品标签', options: labels },
    { kind: 'chips', key: 'visibleLevel', label: '可见权限', options: VISIBLE_LEVELS },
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
  ] as const

/*
 * Filter chips for media use; their keys are the query's own fields, so the chosen 1 or 0 goes
 * into the query without conversion.
 */
import type { MediaQuery } from '../types'

export type ReferFilters = Pick<MediaQuery, 'isReferGoods' | 'isReferShopPost'>

const yesOrNo = (yes: string, no: string) =>
  [
    { value: 1, text: yes },
    { value: 0, text: no },
  ] as const

/** Where an item of the album is in use. */
export const REFER_FILTERS = [
  { kind: 'chips', key: 'isReferGoods', label: '商品', options: yesOrNo('已关联', '未关联') },
  { kind: 'chips', key: 'isReferShopPost', label: '动态', options: yesOrNo('已发布', '未发布') },
] as const

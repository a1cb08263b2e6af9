/*
 * Makes the list of goods from which those of a notice are ticked, with search, order, categories
 * and filters. All of these are gathered into one query, which goes to the loader together with
 * the page. The loader turns the goods into entries for the window. The order is shared with the
 * window, and choosing a column changes it in place.
 */
import { reactive, ref } from 'vue'
import { dateFormat, getDayEnd } from '@/foundation/core/time/dates'
import {
  type ListPage,
  type OpenPeriod,
  refuseReversed,
  useFilters,
  usePagedList,
} from '@/foundation/widgets'
import { useCategoryChoice } from '@/domain/goods/parts/categoryChoice/useCategoryChoice'
import { pickBrand } from '@/domain/goods/pickers'
import type { Brand } from '@/domain/goods/types'
import { getGoodsItemList } from '../api'
import type { Entry, EntryList } from './entryList'
import { shownGoodsSn } from '@/domain/goods/shownGoodsSn'

const COLUMNS = [
  { sidx: 'updateTime', text: '更新时间' },
  { sidx: 'createTime', text: '创建时间' },
]

/**
 * The values are also the names of the query fields, so they must match those of
 * `NoticeGoodsQuery`.
 */
const LABELS = [
  { value: 'isHot' as const, text: '热卖' },
  { value: 'isNew' as const, text: '新品' },
  { value: 'isBest' as const, text: '精品' },
]

interface Filters {
  bland?: Brand
  labels: (typeof LABELS)[number]['value'][]
  added?: OpenPeriod
}

/** The goods on the micro-shop, by their `spuId` as a text. */
export function useGoodsList(): EntryList {
  const keyword = ref('')
  const categories = useCategoryChoice()
  const sort = reactive<{ sidx: string; sord: 'asc' | 'desc' }>({
    sidx: 'updateTime',
    sord: 'desc',
  })
  const filters = useFilters<Filters>(
    () => ({ labels: [] }),
    () => [
      {
        kind: 'picker',
        key: 'bland',
        label: '品牌',
        // A picker left without a brand may answer null, while the filter knows only undefined for
        // "none".
        pick: async (current) => (await pickBrand({ selectedId: current?.id })) ?? undefined,
        text: ({ name }) => name,
      },
      { kind: 'multiChips', key: 'labels', label: '商品标签', options: LABELS },
      {
        kind: 'period',
        key: 'added',
        label: '创建时间',
        optional: true,
        openEnded: true,
        maxDays: Infinity,
        check: refuseReversed('开始时间不得晚于结束时间！'),
      },
    ],
  )
  const list = usePagedList({
    query: () => {
      const { bland, labels, added } = filters.values.value
      // Each ticked label becomes a field of its own: `['isHot', 'isBest']` gives `isHot: 1,
      // isBest: 1`, and labels not ticked are not sent. The end of the period is moved to the end
      // of its day, so that goods added during the last day are found. Fields left empty here are
      // taken out by `getGoodsItemList`.
      return {
        searchKey: keyword.value,
        ...sort,
        blandId: bland?.id,
        categoryIdsStr: categories.categoryIdsStr.value,
        ...Object.fromEntries(labels.map((label) => [label, 1])),
        addBeginTime: dateFormat(added?.begin),
        addEndTime: added?.end ? dateFormat(getDayEnd(added.end)) : '',
      }
    },
    async load(page, query): Promise<ListPage<Entry>> {
      const { rows, total } = await getGoodsItemList(page, query)
      // A missing `spuId` stays missing and does not become the text "undefined", so the entry can
      // be read but not ticked. The note is left out where there is no goods number to show.
      return {
        total,
        rows: rows.map(({ spuId, goodsName, goodsSn, defaultPic }) => ({
          id: spuId && String(spuId),
          title: goodsName,
          picture: defaultPic,
          note: shownGoodsSn(goodsSn) && `货号 ${goodsSn}`,
        })),
      }
    },
    key: ({ id }) => id,
  })

  /** What was changed last always comes first. */
  function getSortList(sidx: string) {
    // Only a second tap on the same column turns the order. From `createTime` descending a tap
    // gives ascending and the next one descending again, while `updateTime` stays descending.
    const isTurned = sidx === sort.sidx && sort.sord === 'desc' && sidx !== 'updateTime'
    Object.assign(sort, { sidx, sord: isTurned ? 'asc' : 'desc' })
  }

  return {
    list,
    keyword,
    placeholder: '名称/货号/条码',
    filters,
    categories,
    order: { columns: COLUMNS, sort, choose: getSortList },
    emptyText: '没有找到商品',
    emptyHint: '只能通知已在微商城上架的商品',
  }
}

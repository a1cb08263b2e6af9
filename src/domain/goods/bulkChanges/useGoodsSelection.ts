/*
 * Adds a "select all" to the ticks of a goods list, covering either the loaded rows or everything
 * that matches the filters. For the latter it fetches the pages itself through `load`, the
 * caller's own query.
 */
import type { Ref } from 'vue'
import { withSpinner } from '@/foundation/platform'
import { showActions, useTicks } from '@/foundation/widgets'
import type { GoodsListPage, GoodsListRow } from '../types/list'

const SELECT_ALL_PAGE_SIZE = 20000

interface Source {
  rows: Readonly<Ref<readonly GoodsListRow[]>>
  /** How many goods match the filters. */
  records: () => number | undefined
  load: (page: number, pageSize: number) => Promise<GoodsListPage>
}

/** "All" can stand for more goods than are loaded. */
export function useGoodsSelection({ rows, records, load }: Source) {
  const ticks = useTicks({ rows, key: (goods) => goods.id })
  const { has, add, set } = ticks

  async function getAllGoodsData() {
    set([])
    // `total` is used as the number of pages: a total of 3 loads pages 1 to 3 in turn, and 0 ends
    // after the first.
    for (let page = 1, totalPage = 1; page <= totalPage; page++) {
      const reply = await load(page, SELECT_ALL_PAGE_SIZE)
      add(reply.rows)
      totalPage = reply.total
    }
  }

  async function toggleAll() {
    // If each loaded row is ticked, the tap clears everything, including ticks on goods not
    // loaded. An empty list also takes this path and shows no menu.
    if (rows.value.every(has)) return set([])
    await showActions([
      { text: `全部商品(${records()})`, run: () => withSpinner(getAllGoodsData()) },
      { text: `当前商品(${rows.value.length})`, run: () => add(rows.value) },
    ])
  }

  return { ...ticks, toggleAll }
}

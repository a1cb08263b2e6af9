/*
 * Keeps the ticked goods in a map by id, apart from the loaded rows, so ticks outlast a change of
 * `rows`. Changes go through `set`, from which `selected`, `has` and `isAll` follow.
 */
import { computed, shallowRef, type Ref } from 'vue'
import { withSpinner } from '@/platform'
import { showActions } from '@/widgets'
import type { GoodsListPage, GoodsListRow } from '../listTypes'

const SELECT_ALL_PAGE_SIZE = 20000

interface Source {
  rows: Readonly<Ref<readonly GoodsListRow[]>>
  /** How many goods match the filters. */
  records: () => number | undefined
  load: (page: number, pageSize: number) => Promise<GoodsListPage>
}

/** The ticked goods, in the order of ticking. They need not be among the rows that are loaded. */
export function useGoodsSelection({ rows, records, load }: Source) {
  // Being shallow, the ref notices only a new map, not a change inside it.
  const ticked = shallowRef(new Map<number, GoodsListRow>())
  const selected = computed(() => [...ticked.value.values()])
  const has = (goods: GoodsListRow) => ticked.value.has(goods.id)
  const isAll = computed(() => rows.value.length > 0 && rows.value.every(has))

  // A repeated id keeps its first place but takes the later row.
  function set(goods: readonly GoodsListRow[]) {
    ticked.value = new Map(goods.map((row) => [row.id, row]))
  }

  const add = (goods: readonly GoodsListRow[]) => set([...selected.value, ...goods])

  function toggle(goods: GoodsListRow) {
    if (has(goods)) set(selected.value.filter(({ id }) => id !== goods.id))
    else add([goods])
  }

  // `total` counts pages and is known only after the first reply. If a later page fails, the
  // earlier ones stay ticked.
  async function getAllGoodsData() {
    set([])
    for (let page = 1, totalPage = 1; page <= totalPage; page++) {
      const reply = await load(page, SELECT_ALL_PAGE_SIZE)
      add(reply.rows)
      totalPage = reply.total
    }
  }

  async function toggleAll() {
    // Also true when no rows are loaded, so the ticks are then cleared without a menu.
    if (rows.value.every(has)) return set([])
    await showActions([
      { text: `全部商品(${records()})`, run: () => withSpinner(getAllGoodsData()) },
      { text: `当前商品(${rows.value.length})`, run: () => add(rows.value) },
    ])
  }

  return { selected, isAll, has, set, toggle, toggleAll }
}

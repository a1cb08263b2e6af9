import type { Ref } from 'vue'
import { usePagedList } from '@/foundation/widgets'
import type { CountedGoods } from '../types'
import type { EditedCount } from './editedCount'

type ReadLines = (nextRowIndex: number, keyword: string) => ReturnType<EditedCount['readLines']>

/** The cloud pages a count's lines by row, and its first page tells how many rows a page has. */
export function useLinePages(keyword: Ref<string>, read: ReadLines) {
  let pageSize = 1
  return usePagedList({
    query: () => keyword.value,
    async load(page, searchKey) {
      const reply = await read((page - 1) * pageSize, searchKey)
      if (page === 1) pageSize = reply.rows.length || 1
      return { ...reply, total: reply.rows.length > 0 ? Math.ceil(reply.records / pageSize) : 0 }
    },
    key: (goods: CountedGoods) => goods.goodsSn,
  })
}

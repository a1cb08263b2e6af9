import { choosePaged } from '@/foundation/widgets'
import { searchLocations } from './api'

/** The name of a location in any warehouse, for a filter. Null means all. */
export async function pickLocationName(selected?: string | null) {
  const location = await choosePaged<{ name: string }>({
    title: '选择库位',
    placeholder: '库位名称',
    delay: 200,
    selected: selected ?? '',
    key: ({ name }) => name,
    text: ({ name }) => name || '全部库位',
    async load(page, keyword) {
      const { rows, total } = await searchLocations(page, keyword)
      return { rows: page === 1 && !keyword ? [{ name: '' }, ...rows] : rows, total }
    },
  })
  return location && (location.name || null)
}

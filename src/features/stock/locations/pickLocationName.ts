import { choosePaged } from '@/foundation/widgets'
import { searchLocations } from './api'

/** The name of a location in any warehouse, for a filter. Null means all. */
export async function pickLocationName(selected?: string | null) {
  const name = await choosePaged<string>({
    title: '选择库位',
    placeholder: '库位名称',
    delay: 200,
    selected: selected ?? '',
    key: (one) => one,
    text: (one) => one || '全部库位',
    async load(page, keyword) {
      const { rows, total } = await searchLocations(page, keyword)
      const names = rows.map((location) => location.name)
      return { rows: page === 1 && !keyword ? ['', ...names] : names, total }
    },
  })
  return name === '' ? null : name
}

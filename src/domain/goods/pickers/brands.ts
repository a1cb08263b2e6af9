/*
 * Lets the user choose one brand or several, in two modes that share the same dictionary. For a
 * goods item the choice goes through the common entry chooser; for a filter an artificial entry
 * for all brands heads the paged list and is turned into null before the answer leaves. Callers
 * therefore never receive that entry as a brand.
 */
import { toastShow } from '@/foundation/platform'
import { chooseEntry, chooseMany, choosePaged, type EntryChoice } from '@/foundation/widgets'
import { brands, getAllBlandList, getBlandPage } from '../api/dictionaries'
import type { Brand } from '../types'

/**
 * Compared by identity below, so there must be just this one object. Its id -1 also serves as the
 * default selection, which marks it when no brand is chosen.
 */
const ALL_BRANDS: Brand = { ...brands.blank, id: -1, name: '全部品牌' }

async function pickBrandFilter(
  selectedId = ALL_BRANDS.id,
  toastsEmpty = false,
): Promise<EntryChoice<Brand>> {
  const brand = await choosePaged<Brand>({
    title: '选择品牌',
    selected: selectedId,
    key: ({ id }) => id,
    text: ({ name }) => name,
    async load(page, keyword) {
      const { rows, total } = await getBlandPage(page, keyword)
      // Looks at the fetched rows, before the entry for all is added, so a list that holds nothing
      // but that entry still toasts.
      if (toastsEmpty && rows.length === 0) toastShow('没有获取到品牌数据')
      // Only the first page without a keyword gets the extra entry; otherwise it would recur on
      // page 2 or turn up among search hits.
      return { rows: page === 1 && !keyword ? [ALL_BRANDS, ...rows] : rows, total }
    },
  })
  return brand === ALL_BRANDS ? null : brand
}

/** The brand of a goods item, or with `isShowAllItem` of a filter, where null means all brands. */
export function pickBrand(
  options: { selectedId?: number; isShowAllItem?: boolean; toastsEmpty?: boolean } = {},
) {
  const { selectedId, isShowAllItem } = options
  if (isShowAllItem) return pickBrandFilter(selectedId, options.toastsEmpty)
  return chooseEntry(brands, {
    selectedId,
    open: (shared) => choosePaged({ ...shared, load: getBlandPage }),
  })
}

/** The brands of a filter. None means all. */
export const pickBrands = ({ selected = [] }: { selected?: readonly Pick<Brand, 'id'>[] } = {}) =>
  chooseMany({
    title: '选择品牌',
    allText: ALL_BRANDS.name,
    items: getAllBlandList,
    selected: selected.map(({ id }) => id),
    key: ({ id }) => id,
    text: ({ name }) => name,
  })

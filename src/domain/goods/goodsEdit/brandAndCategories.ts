import { showConfirm, withSpinner } from '@/foundation/platform'
import { createBland, getAllBlandList } from '../api/dictionaries'
import { pickBrand, pickCategories } from '../pickers'
import type { GoodsEditor } from './editor'

export async function chooseBrand({ draft }: GoodsEditor): Promise<void> {
  const chosen = await pickBrand({ selectedId: draft.bland?.id })
  if (chosen !== undefined) draft.bland = chosen
}

export async function chooseCategories({ draft }: GoodsEditor): Promise<void> {
  draft.categoryList =
    (await pickCategories({ selected: draft.categoryList ?? [] })) ?? draft.categoryList
}

export async function importBrand({ draft }: GoodsEditor, brand?: string): Promise<void> {
  if (!brand) return
  const known = (await withSpinner(getAllBlandList())).find(({ name }) => name === brand)
  if (known) draft.bland = known
  else if (await showConfirm(`还未添加品牌"${brand}"，是否创建并选择？`)) {
    draft.bland = (await withSpinner(createBland(brand))) ?? draft.bland
  }
}

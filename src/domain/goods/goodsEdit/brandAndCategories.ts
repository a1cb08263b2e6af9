/*
 * Lets the user pick the brand and categories of a draft, and matches an imported brand name to a
 * listed brand. Each new brand goes through `setBrand`, whose mark later decides whether a null
 * answer from the picker clears the brand.
 */
import { showConfirm, withSpinner } from '@/foundation/platform'
import { createBland, getAllBlandList } from '../api/dictionaries'
import { pickBrand, pickCategories } from '../pickers'
import type { GoodsDraft } from '../rules/draft/goodsDraft'
import type { GoodsEditor } from './editor'

function setBrand(editor: GoodsEditor, brand: GoodsDraft['bland']): void {
  editor.draft.bland = brand
  editor.hasOwnBrand = true
}

/** A tap on the brand that came with the goods confirms it. Only one that was set here is cleared. */
export async function chooseBrand(editor: GoodsEditor): Promise<void> {
  const { bland } = editor.draft
  const chosen = await pickBrand({ selectedId: bland?.id })
  // `undefined` changes nothing. The first null on a brand that came with the goods keeps it but
  // sets the mark, so a second null clears it.
  if (chosen !== undefined) setBrand(editor, chosen ?? (editor.hasOwnBrand ? null : bland))
}

export async function chooseCategories({ draft }: GoodsEditor): Promise<void> {
  draft.categoryList =
    (await pickCategories({ selected: draft.categoryList ?? [] })) ?? draft.categoryList
}

export async function importBrand(editor: GoodsEditor, brand?: string): Promise<void> {
  if (!brand) return
  const known = (await withSpinner(getAllBlandList())).find(({ name }) => name === brand)
  if (known) setBrand(editor, known)
  else if (await showConfirm(`还未添加品牌"${brand}"，是否创建并选择？`)) {
    // A creation that yields nothing keeps the current brand.
    setBrand(editor, (await withSpinner(createBland(brand))) ?? editor.draft.bland)
  }
}

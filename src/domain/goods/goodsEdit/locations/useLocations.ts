/*
 * Sums up the storage locations for the editor and opens the window that fits the goods. With
 * specs the SKU window works on the draft it is given; without them the edited list comes back
 * here and replaces that of `draft.single`.
 */
import { setLog } from '@/foundation/core/log'
import { currentState, defineWindow } from '@/foundation/platform'
import { useSummary } from '@/foundation/services'
import { skusOf } from '../../rules/draft/goodsDraft'
import { locationNamesOf } from '../../rules/stock/storageLocations'
import type { GoodsEditor } from '../editor'
import { editLocations } from './editLocations'

const editSkuLocations = defineWindow(() => import('./SkuLocationsWindow.vue'))

export function useLocations(editor: GoodsEditor) {
  /** SKUs often share a shelf, so with specs each name counts once. */
  const locationText = useSummary(() => {
    const names = skusOf(editor.draft).flatMap((sku) => locationNamesOf(sku.storageLocationList))
    // Two SKUs on "A1", one of them also on "B2", give three names but a count of 2.
    const count = editor.draft.multSpecIsOpen ? new Set(names).size : names.length
    return count ? `已设置${count}个` : ''
  })

  async function goodsStorageLocationClickHandle(): Promise<void> {
    setLog(currentState(), 'storageLocation_set', '点击【商品管理-库位设置】')
    const { draft } = editor
    if (draft.multSpecIsOpen) return editSkuLocations({ draft })
    const edited = await editLocations('库位设置', draft.single.storageLocationList)
    // An empty answer leaves the list as it was.
    if (edited) draft.single.storageLocationList = edited
  }

  return { locationText, goodsStorageLocationClickHandle }
}

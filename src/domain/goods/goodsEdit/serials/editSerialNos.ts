/*
 * Edits the serial numbers of SKUs that have stock, directly for single goods or through a list of
 * SKUs. The groups are read from the server each time, and the draft keeps only the differences
 * from them.
 */
import { reactive } from 'vue'
import { defineWindow, toastShow, whileHere } from '@/foundation/platform'
import type { SkuDraft } from '../../rules/draft/goodsDraft'
import { serialChanges, withSerialChanges } from '../../rules/stock/serialNos'
import { getEditedSerialGroups } from '../../api/stock'
import type { GoodsEditor } from '../editor'

const openSerials = defineWindow(() => import('./SerialNosWindow.vue'))
const openSkus = defineWindow(() => import('./SkuSerialsWindow.vue'))

/** What is changed in the window stays with the SKU, and goes with the save. */
async function openSerialNos(sku: SkuDraft, title: string): Promise<void> {
  // A SKU without an id was never saved, so nothing is asked and it ends at the toast below.
  const stored = sku.id ? await whileHere(getEditedSerialGroups(sku.goodsSn)) : []
  if (stored.length === 0) return toastShow('当前单品库存为空！')
  // Changes from an earlier visit are laid over the fresh groups, so reopening the window shows
  // them again.
  const groups = reactive(withSerialChanges(stored, sku.serialNoList ?? []))
  await openSerials({ title, groups })
  const changes = serialChanges(stored, groups)
  sku.serialNoList = changes.length > 0 ? changes : undefined
}

export function editSerialNos({ draft }: GoodsEditor): Promise<void> {
  if (draft.multSpecIsOpen) return openSkus({ draft, open: openSerialNos })
  return openSerialNos(draft.single, '序列号')
}

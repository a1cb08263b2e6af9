import { defineWindow, showConfirm, toastShow, withSpinner } from '@/foundation/platform'
import type { StoredStore } from '../types'
import { deleteStore } from './storeApi'

/** Answers the saved store, or 'deleted'. A store without an id is added. */
export const editStore = defineWindow(() => import('./StoreEditor.vue'))

/** Answers whether the store is gone; nothing when the user thought better of it. */
export async function askToDeleteStore({ id, storeName }: StoredStore) {
  const options = { buttons: ['取消', '确认'], danger: true } as const
  if (!(await showConfirm(`您确认要删除${storeName ?? ''}?`, options))) return undefined
  const { isDeleted, content } = await withSpinner(deleteStore(id))
  if (content) toastShow(content)
  return isDeleted
}

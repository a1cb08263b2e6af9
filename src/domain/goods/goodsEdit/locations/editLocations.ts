/*
 * Waits for the storehouses, opens the storage location window with them, and hands the window's
 * answer back to the caller.
 */
import { defineWindow, whileHere } from '@/foundation/platform'
import { getStorehouses } from '@/domain/company/api'
import type { StorageLocations } from '../../types/stock'

const openWindow = defineWindow(() => import('./LocationsWindow.vue'))

export async function editLocations(title: string, opened: StorageLocations[]) {
  return openWindow({ title, opened, storehouses: await whileHere(getStorehouses()) })
}

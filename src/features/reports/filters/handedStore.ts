import type { ComStoreOption } from '@/domain/company/types'

/**
 * The store whose figures another screen leaves, as a report's filter. Store 0 is a real one, null the whole
 * company. Where none is told, the report goes by the last choice.
 */
export function handedStore(
  storeId?: number | null,
  storeName = '所选门店',
): { store?: ComStoreOption } {
  if (storeId === undefined) return {}
  if (storeId === null) return { store: undefined }
  return { store: { val: storeId, text: storeId === 0 ? '公共' : storeName } }
}

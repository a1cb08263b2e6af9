import type { ComStoreOption } from '@/domain/company/types'

/** The store whose figures another screen leaves, as a report's filter. Store 0 is a real one. */
export const handedStore = (
  storeId?: number | null,
  storeName = '所选门店',
): { store?: ComStoreOption } =>
  storeId == null ? {} : { store: { val: storeId, text: storeId === 0 ? '公共' : storeName } }

/*
 * Reads, checks, saves and deletes a company's stores through the back end. Saving and deleting
 * both run through one wrapper that drops the cached warehouse and account lists and marks stores
 * stale once the request settles. Reading the detail and checking a name leave those caches alone.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  HttpActionConstant,
  RequestError,
  type SaveTicket,
  StatusCode,
  unlessRefused,
  withoutEmptyFields,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { markStale } from '@/foundation/platform'
import type { ComStore, StoredStore } from '../types'

interface Named {
  name?: string
  realName?: string
}

interface StoreDetail {
  comStore: StoredStore
  accountList: Named[]
  storeHouseList: Named[]
  storeUserList: Named[]
}

/** A warehouse has a name of its own kind. */
type StoreDetailReply = Omit<StoreDetail, 'storeHouseList'> & {
  storeHouseList: (Named & { storehouseName: string })[]
}

export async function getStoreDetail(id: number): Promise<StoreDetail> {
  const path = '/admin/comstore/getComStoreDetail.ac'
  const sent = accepted(
    await diraServices.get<Envelope<StoreDetailReply>>(path, { params: { id } }),
  )
  // A reply without a store becomes an error, so callers can use `comStore` unchecked.
  if (!sent?.comStore) throw new RequestError('refused', { message: '门店不存在或已被删除' })
  const lists = { accountList: [], storeHouseList: [], storeUserList: [] }
  // `storeHouseList` comes after the spread so that its mapped rows, with `storehouseName` moved
  // to `name`, replace the raw ones. Likewise the requested `id` overrides whatever the reply
  // holds.
  return {
    ...filled<Omit<StoreDetail, 'comStore'>>(lists, sent),
    storeHouseList: (sent.storeHouseList ?? []).map(({ storehouseName, name }) => ({
      name: storehouseName ?? name ?? '',
    })),
    comStore: { ...filled<ComStore>({}, sent.comStore), id },
  }
}

export async function isStoreNameFree(storeName: string, storeId?: number): Promise<boolean> {
  const reply = await diraServices.postEncode<{ isValid?: boolean }>(
    '/admin/comstore/storeNameIsUnique.ac',
    withoutEmptyFields({ storeName, storeId }),
  )
  // Only an explicit false means the name is taken; a reply without `isValid` counts as free.
  return unlessRefused(reply).isValid !== false
}

/** Runs a request that may have changed stores, even when its answer is lost. */
async function changingStores<Reply>(request: Promise<Reply>) {
  try {
    // The `await` matters: without it `finally` would run while the request is still pending, and
    // lists fetched meanwhile could be cached with old data.
    return await request
  } finally {
    // With them go the lists that only add a query.
    diraServices.httpCacheGet.remove(HttpActionConstant.STOREHOUSELIST)
    diraServices.httpCacheGet.remove(HttpActionConstant.ALLACCOUNT)
    markStale('stores')
  }
}

export async function saveStore(
  store: Partial<ComStore> & { addressDetail: string },
  ticket: SaveTicket,
) {
  const request = diraServices.postEncode<Envelope<ComStore>>(
    '/admin/comstore/comStoreSaveOrUpdate.ac',
    { strComStoreVO: JSON.stringify(store) },
    { ticket },
  )
  // `accepted` wraps the finished `changingStores`, so the caches are dropped even when the save
  // is refused.
  return filled<Partial<ComStore>>(store, accepted(await changingStores(request), '保存失败！'))
}

export async function deleteStore(id: number) {
  const request = diraServices.post<Envelope>('/admin/comstore/comStoreDelete.ac', undefined, {
    params: { id },
  })
  const { statusCode, content } = await changingStores(request)
  // A status other than success is returned rather than thrown, with `content` for the caller to
  // show.
  return { isDeleted: statusCode === StatusCode.success, content }
}

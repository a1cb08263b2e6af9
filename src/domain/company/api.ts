import type { Ref } from 'vue'
import {
  diraServices,
  HttpActionConstant,
  listOf,
  type OptionListPage,
  pageOf,
  type RowsPage,
  unlessFailed,
  unlessRefused,
} from '@/foundation/core/http'
import { allPages } from '@/foundation/core/http/allPages'
import { toOption } from '@/foundation/core/http/identified'
import { filled } from '@/foundation/core/http/sent'
import { PUBLIC_STORE_ID } from './rules/storeDraft'
import type { ComStore, ComStoreOption, Saler, Storehouse } from './types'

interface SentStorehouse {
  id?: number | null
  val?: number | string | null
  name?: string | null
  text?: string | null
  storeId?: number | null
  status?: number | string | null
}

async function readStorehouses(path: string): Promise<Storehouse[]> {
  const sent = listOf(await diraServices.httpCacheGet.get<SentStorehouse[]>(path))
  return sent.flatMap(({ id, val, name, text, storeId, status }) => {
    const number = id ?? Number(val)
    if (!Number.isFinite(number)) return []
    return {
      id: number,
      name: name ?? text ?? '',
      storeId: storeId ?? undefined,
      status: Number(status ?? 1),
    }
  })
}

/** The warehouses whose stock the user may see, the stopped ones too. */
export const getStockStorehouses = () =>
  readStorehouses(HttpActionConstant.STOREHOUSEFILTERSTOREHOUSEANDDISABLE)

/** Those of them that are enabled. */
export const getEnabledStockStorehouses = () =>
  readStorehouses(HttpActionConstant.STOREHOUSEFILTERSTOREHOUSE)

/** The warehouses of the user's shops, as the back end lists them. */
export const getStorehousesOfShops = () =>
  readStorehouses(HttpActionConstant.STOREHOUSELISTBYCOMSTORE)

/** Those of them that goods can move through. */
export async function getStorehouses(): Promise<Storehouse[]> {
  return (await getStorehousesOfShops()).filter(({ status }) => status === 1)
}

/** Somebody else may have changed the warehouses, or which of them the user may use. */
export const forgetStorehouses = () =>
  // With it go the lists that only add a query.
  diraServices.httpCacheGet.remove(HttpActionConstant.STOREHOUSELIST)

/** The enabled warehouses of all shops. */
export const getCompanyStorehouses = () => readStorehouses(HttpActionConstant.STOREHOUSELIST)

/** All warehouses, the stopped ones too. */
export const getAllStorehouses = () => readStorehouses(HttpActionConstant.STOREHOUSEAVAILABLE)

type Options = OptionListPage<{ val: number | string; text: string }>

/** The company's shops, as the micro-shop offers them. */
export async function getCompanyStores(): Promise<ComStoreOption[]> {
  const path = '/admin/comstore/comStoreSelectListJSON.ac?filterComStore=1&queryAll=true'
  return pageOf(unlessRefused(await diraServices.post<Options>(path)), toOption).rows
}

/** The company's shops; with `filterComStore` 1, those that the user may use. */
export async function getStorePage(page: number, searchKey: string, filterComStore?: 1) {
  const reply = await diraServices.postEncode<RowsPage<ComStore>>(
    '/admin/comstore/comStoreListJSON.ac',
    { page, searchKey, ...(filterComStore && { filterComStore }) },
  )
  return pageOf(unlessRefused(reply), (sent) => ({
    ...filled<ComStore>({}, sent),
    ...(sent.id === PUBLIC_STORE_ID && { storeName: '公共门店' }),
  }))
}

/** What a record calls by its id alone. */
export async function findStoreName(storeId: number, page = 1): Promise<string | undefined> {
  const { rows, total } = await getStorePage(page, '')
  const name = rows.find(({ id }) => id === storeId)?.storeName
  return name ?? (page < total ? findStoreName(storeId, page + 1) : undefined)
}

export async function getComStorePage(page: number, searchKey: string) {
  const path = '/admin/comstore/comStoreSelectListJSON.ac?filterComStore=2'
  const reply = await diraServices.postEncode<Options>(path, { page, searchKey })
  return pageOf(unlessRefused(reply), toOption)
}

/** Lets go of a shop that the device has kept, and whose records she may no longer search. */
export async function leaveLostStore(chosen: Ref<ComStoreOption | undefined>) {
  const kept = chosen.value?.val
  if (kept === undefined) return
  const offered = await unlessFailed(allPages((page) => getComStorePage(page, '')))
  const isLost = offered && !offered.some(({ val }) => val === kept)
  if (isLost && chosen.value?.val === kept) chosen.value = undefined
}

/** The enabled staff of all stores. */
export async function getEnabledStaffPage(page: number) {
  const path = '/admin/pubuser/userSelectJSON.ac'
  const reply = await diraServices.postEncode<Options>(path, { page, status: 1 })
  return pageOf(unlessRefused(reply), toOption)
}

/** The staff of the user's stores; with `isSearchParam`, those by whom she may search. */
export async function getSalers({ isSearchParam = false } = {}): Promise<Saler[]> {
  const reply = await diraServices.httpCacheGet.get<Options>(
    isSearchParam
      ? HttpActionConstant.COMPANYUSERBYPARAM
      : HttpActionConstant.COMPANYUSERBYCOMSTORE,
  )
  return pageOf(unlessRefused(reply), toOption).rows
}

/** Everybody who may have handled a record, in whichever store. */
export async function getAllStaff(): Promise<Saler[]> {
  const reply = await diraServices.httpCacheGet.get<Options>(HttpActionConstant.ALLCOMPANYUSER)
  return pageOf(unlessRefused(reply), toOption).rows
}

/** Everybody's name by her id, for records that bring only ids. Empty when they cannot be loaded. */
export async function getStaffNames(): Promise<Map<number | null | undefined, string>> {
  const staff = await getAllStaff().catch(() => [])
  return new Map(staff.map(({ val, text }) => [val, text]))
}

import {
  diraServices,
  HttpActionConstant,
  type OptionListPage,
  unlessRefused,
} from '@/foundation/core/http'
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
  const reply = await diraServices.httpCacheGet.get<SentStorehouse[] | null>(path)
  return unlessRefused(reply ?? []).map(({ id, val, name, text, storeId, status }) => ({
    id: id ?? Number(val),
    name: name ?? text ?? '',
    storeId: storeId ?? undefined,
    status: Number(status ?? 1),
  }))
}

/** The warehouses whose stock the user may see, the stopped ones too. */
export const getStockStorehouses = () =>
  readStorehouses(HttpActionConstant.STOREHOUSEFILTERSTOREHOUSEANDDISABLE)

/** The warehouses of the user's shops, as the back end lists them. */
export const getStorehousesOfShops = () =>
  readStorehouses(HttpActionConstant.STOREHOUSELISTBYCOMSTORE)

/** Those of them that goods can move through. */
export async function getStorehouses(): Promise<Storehouse[]> {
  return (await getStorehousesOfShops()).filter(({ status }) => status === 1)
}

/** The company's shops, whether or not the user may search their records. */
export async function getCompanyStorePage(page: number, searchKey: string) {
  const { rows, total } = unlessRefused(
    await diraServices.postEncode<{ rows?: ComStore[] | null; total?: number | null }>(
      '/admin/comstore/comStoreListJSON.ac',
      { page, searchKey },
    ),
  )
  const optionList = (rows ?? []).map(({ id, storeName }) => ({
    val: id,
    text: id === 0 ? '公共门店' : (storeName ?? ''),
  }))
  return { optionList, totalPage: total ?? 0 }
}

interface SentOptions {
  optionList?: { val: number | string; text?: string | null }[] | null
  totalPage?: number | null
}

const toOptions = ({ optionList }: SentOptions) =>
  (optionList ?? []).map(({ val, text }) => ({ val: Number(val), text: text ?? '' }))

export async function getComStorePage(
  page: number,
  searchKey: string,
): Promise<OptionListPage<ComStoreOption>> {
  const path = '/admin/comstore/comStoreSelectListJSON.ac?filterComStore=2'
  const reply = unlessRefused(await diraServices.postEncode<SentOptions>(path, { page, searchKey }))
  return { optionList: toOptions(reply), totalPage: reply.totalPage ?? 0 }
}

/** The staff of the user's stores; with `isSearchParam`, those by whom she may search. */
export async function getSalers({ isSearchParam = false } = {}): Promise<Saler[]> {
  const reply = await diraServices.httpCacheGet.get<SentOptions>(
    isSearchParam
      ? HttpActionConstant.COMPANYUSERBYPARAM
      : HttpActionConstant.COMPANYUSERBYCOMSTORE,
  )
  return toOptions(reply)
}

/** Everybody who may have handled a record, in whichever store. */
export async function getAllStaff(): Promise<Saler[]> {
  return toOptions(
    await diraServices.httpCacheGet.get<SentOptions>(HttpActionConstant.ALLCOMPANYUSER),
  )
}

/** Everybody's name by her id, for records that bring only ids. Empty when they cannot be loaded. */
export async function getStaffNames(): Promise<Map<number | null | undefined, string>> {
  const staff = await getAllStaff().catch(() => [])
  return new Map(staff.map(({ val, text }) => [val, text]))
}

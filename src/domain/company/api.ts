import {
  diraServices,
  HttpActionConstant,
  type OptionListPage,
  type RowsPage,
} from '@/foundation/core/http'
import type { ComStore, ComStoreOption, Saler, Storehouse } from './types'

/** The warehouses of the user's shops, as the back end lists them. */
export const getStorehousesOfShops = () =>
  diraServices.httpCacheGet.get<Storehouse[]>(HttpActionConstant.STOREHOUSELISTBYCOMSTORE)

/** Those of them that goods can move through. */
export async function getStorehouses(): Promise<Storehouse[]> {
  return (await getStorehousesOfShops()).filter(({ status }) => Number(status) === 1)
}

/** The company's shops, whether or not the user may search their records. */
export async function getCompanyStorePage(page: number, searchKey: string) {
  const { rows = [], total } = await diraServices.postEncode<RowsPage<ComStore>>(
    '/admin/comstore/comStoreListJSON.ac',
    { page, searchKey },
  )
  const optionList = rows.map(({ id, storeName }) => ({
    val: id,
    text: id === 0 ? '公共门店' : storeName,
  }))
  return { optionList, totalPage: total }
}

export const getComStorePage = (page: number, searchKey: string) =>
  diraServices.postEncode<OptionListPage<ComStoreOption>>(
    '/admin/comstore/comStoreSelectListJSON.ac?filterComStore=2',
    { page, searchKey },
  )

/** The staff of the user's stores; with `isSearchParam`, those by whom she may search. */
export async function getSalers({ isSearchParam = false } = {}): Promise<Saler[]> {
  const reply = await diraServices.httpCacheGet.get<{ optionList?: Saler[] }>(
    isSearchParam
      ? HttpActionConstant.COMPANYUSERBYPARAM
      : HttpActionConstant.COMPANYUSERBYCOMSTORE,
  )
  return reply.optionList ?? []
}

/** Everybody who may have handled a record, in whichever store. */
export async function getAllStaff(): Promise<Saler[]> {
  type Reply = { optionList?: Saler[] | null }
  const reply = await diraServices.httpCacheGet.get<Reply>(HttpActionConstant.ALLCOMPANYUSER)
  return reply.optionList ?? []
}

/** Everybody's name by her id, for records that bring only ids. Empty when they cannot be loaded. */
export async function getStaffNames(): Promise<Map<number | null | undefined, string>> {
  const staff = await getAllStaff().catch(() => [])
  return new Map(staff.map(({ val, text }) => [Number(val), text]))
}

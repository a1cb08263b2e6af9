import { diraServices, HttpActionConstant, type OptionListPage } from '@/core/http'
import type { ComStoreOption, Storehouse } from './types'

/** The warehouses of the user's shops, as the back end lists them. */
export const getStorehousesOfShops = () =>
  diraServices.httpCacheGet.get<Storehouse[]>(HttpActionConstant.STOREHOUSELISTBYCOMSTORE)

/** Those of them that goods can move through. */
export async function getStorehouses(): Promise<Storehouse[]> {
  return (await getStorehousesOfShops()).filter(({ status }) => Number(status) === 1)
}

export const getComStorePage = (page: number, searchKey: string) =>
  diraServices.postEncode<OptionListPage<ComStoreOption>>(
    '/admin/comstore/comStoreSelectListJSON.ac?filterComStore=2',
    { page, searchKey },
  )

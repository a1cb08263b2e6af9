import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import { namedLocations } from '../rules/storageLocations'
import type { StorageLocations } from '../types'

const LOAD_FAILED = '获取库位信息异常'

/** The storage locations of one SKU, for the warehouses in which it has any. */
export async function getGoodsStorages(goodsSn: string): Promise<StorageLocations[]> {
  const reply = await diraServices.post<Envelope<StorageLocations[] | undefined>>(
    '/admin/inner/storageLocation/queryStorageLocationsByGoodsSn.ac',
    undefined,
    { params: { goodsSn } },
  )
  return namedLocations(accepted(reply, LOAD_FAILED) ?? [])
}

/** Gives the function that finds the storage locations of one of these SKUs. */
export async function getSkuStorages(goodsSns: string[]) {
  const reply = await diraServices.post<Envelope<Record<string, StorageLocations[]> | undefined>>(
    '/admin/inner/storageLocation/batchQueryStorageLocationsByGoodsSns.ac',
    { goodsSns },
  )
  const bySku = new Map(Object.entries(accepted(reply, LOAD_FAILED) ?? {}))
  return (goodsSn: string) => namedLocations(bySku.get(goodsSn) ?? [])
}

/** One record for each of these SKUs and each warehouse in which it has storage locations. */
export async function getStorageLocationsByGoodsSnList(goodsSns: string[]) {
  const reply = await diraServices.post<
    Envelope<(StorageLocations & { goodsSn: string })[] | undefined>
  >('/admin/inner/storageLocation/queryStorageLocationsByGoodsSnList.ac', { goodsSns })
  return accepted(reply, LOAD_FAILED) ?? []
}

export async function getLocationNames(storehouseId: number): Promise<string[]> {
  const reply = await diraServices.post<Envelope<{ name: string }[] | undefined>>(
    '/admin/inner/storageLocation/queryStorageLocationsByStorehouseId.ac',
    undefined,
    { params: { storehouseId } },
  )
  return (accepted(reply, '查询库位数据失败') ?? []).map(({ name }) => name)
}

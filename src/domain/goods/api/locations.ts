import { toLocations } from './records'
import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { namedLocations } from '../rules/stock/storageLocations'
import type { StorageLocations } from '../types/stock'

const LOAD_FAILED = '获取库位信息异常'

const named = (entries?: Sent<StorageLocations>[] | null) =>
  namedLocations((entries ?? []).map(toLocations))

/** The storage locations of one SKU, for the warehouses in which it has any. */
export async function getGoodsStorages(
  goodsSn: string,
  failure = LOAD_FAILED,
): Promise<StorageLocations[]> {
  const reply = await diraServices.post<Envelope<StorageLocations[]>>(
    '/admin/inner/storageLocation/queryStorageLocationsByGoodsSn.ac',
    undefined,
    { params: { goodsSn } },
  )
  return named(accepted(reply, failure))
}

/** Gives the function that finds the storage locations of one of these SKUs. */
export async function getSkuStorages(goodsSns: string[]) {
  const reply = await diraServices.post<Envelope<Record<string, StorageLocations[]>>>(
    '/admin/inner/storageLocation/batchQueryStorageLocationsByGoodsSns.ac',
    { goodsSns },
  )
  const bySku = new Map(Object.entries(accepted(reply, LOAD_FAILED) ?? {}))
  return (goodsSn: string) => named(bySku.get(goodsSn))
}

/** One record for each of these SKUs and each warehouse in which it has storage locations. */
export async function getStorageLocationsByGoodsSnList(goodsSns: string[]) {
  const reply = await diraServices.post<Envelope<(StorageLocations & { goodsSn: string })[]>>(
    '/admin/inner/storageLocation/queryStorageLocationsByGoodsSnList.ac',
    { goodsSns },
  )
  const entries = accepted(reply, LOAD_FAILED) ?? []
  return entries.map((sent) => ({ ...toLocations(sent), goodsSn: sent.goodsSn ?? '' }))
}

export async function getLocationNames(storehouseId: number): Promise<string[]> {
  const reply = await diraServices.post<Envelope<{ name: string }[]>>(
    '/admin/inner/storageLocation/queryStorageLocationsByStorehouseId.ac',
    undefined,
    { params: { storehouseId } },
  )
  return (accepted(reply, '查询库位数据失败') ?? []).flatMap(({ name }) => name ?? [])
}

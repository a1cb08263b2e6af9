import {
  DATABASE_PATIENCE_MS,
  deviceDatabase,
  hasDeviceDatabase,
} from '@/foundation/core/deviceDatabase'
import { isRecord } from '@/foundation/core/keyValueStore'
import { keyFor } from '@/foundation/core/remembered'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { sleep } from '@/foundation/core/time/clock'
import { isPdaDevice } from '@/foundation/plugins/deviceFacts'
import type { KeptGoods } from '../types'

// What was counted offline, one record a SKU, so that a scan costs the same however many there are.
// A record holds the SKU's whole quantities, not what a scan added: sending it twice counts it once.

const STORE = 'scans'
const openBuffer = deviceDatabase('codeArrParam', STORE, ['owner', 'orderNo', 'goodsSn'])

/** The count and sub-order that scans belong to. */
export interface ScanPlace {
  orderNo: string
  subOrderId: number
  /** Only what the cloud will not tell when the scans are restored: a colleague may move the count till then. */
  storehouseId?: number
  /** The count has never been saved, so nobody can open it again. */
  isNew: boolean
}

export interface KeptScan extends ScanPlace, KeptGoods {
  owner: string
  goodsSn: string
}

const owner = () => keyFor('userInCompany', '')

/** Ends when the change is on the disk, where a battery that dies cannot take it. */
async function write(puts: readonly KeptScan[], deletes: readonly (IDBKeyRange | string[])[] = []) {
  const transaction = (await openBuffer()).transaction(STORE, 'readwrite', { durability: 'strict' })
  await Promise.all([
    transaction.done,
    ...deletes.map(async (key) => transaction.store.delete(key)),
    ...puts.map(async (scan) => transaction.store.put(scan)),
  ])
}

const startingWith = (...key: string[]) => IDBKeyRange.bound(key, [...key, []])

/** With `takenFrom`, that count's scans go in the same step. */
export function keepScans(place: ScanPlace, all: readonly KeptGoods[], takenFrom?: string) {
  const scans = all.map((kept) => ({
    ...place,
    ...kept,
    owner: owner(),
    goodsSn: kept.goods.goodsSn,
  }))
  return write(scans, takenFrom ? [startingWith(owner(), takenFrom)] : [])
}

/** Of these goods, or all of the count. */
export function dropScans(orderNo: string, goodsSns?: readonly string[]) {
  const keys = goodsSns?.map((goodsSn) => [owner(), orderNo, goodsSn])
  return write([], keys ?? [startingWith(owner(), orderNo)])
}

async function readScans(): Promise<KeptScan[]> {
  const reading = openBuffer()
    .then((db) => db.getAll(STORE, startingWith(owner())))
    .catch(() => [])
  // Only a handheld keeps scans. It waits for them, as counting on without them would overwrite them.
  if (isPdaDevice(ServerConfig.commonConfig.pdaDevice)) return reading
  return Promise.race([reading, sleep(DATABASE_PATIENCE_MS).then(() => [])])
}

/** What the user left unsaved in this count; without a number, in one that she never saved. */
export async function findScans(orderNo?: string): Promise<KeptScan[]> {
  if (!hasDeviceDatabase()) return []
  const hers = await readScans()
  const wanted = orderNo ?? hers.find((scan) => scan.isNew)?.orderNo
  return hers.filter((scan) => scan.orderNo === wanted)
}

export const isSound = ({ goods, goodsSn }: KeptScan) =>
  isRecord(goods) && goods.goodsSn === goodsSn && Array.isArray(goods.unitList)

import { pickOneGoods } from '@/domain/goods/pickers/goods'
import { isTaken } from '@/domain/lines/refusals'
import { isRefusal } from '@/domain/lines/rules/types'
import { lookUpBarcode } from '@/domain/lines/scan/lookUpCode'
import { lostCode, reportNotAdded } from '@/domain/lines/scan/notices'
import { uniqueArray } from '@/foundation/core/collections/collections'
import { isRefused, isRequestFailure, RequestError } from '@/foundation/core/http'
import { add } from '@/foundation/core/numbers/exact'
import { judgeQuantity } from '../../rules/quantities'
import { getGoodsWithCounts, getUnitsOfCode } from '../linesApi'
import { findOffline } from '../offline/goodsStore'
import { withQuantity } from '../rules/counted'
import type { CountedGoods } from '../types'
import type { Share } from './openShare'

/** A scanner that is held on a label reads it again and again. */
const SAME_CODE_REST_MS = 300

/** Makes a SKU known with what the sub-order holds of it, also when its line was never listed. */
export async function findGoods({ tally, place }: Share, goodsSn: string) {
  const { storehouseId } = place().header
  for (let page = 1; tally.goodsOf(goodsSn)?.stockOf !== storehouseId; page++) {
    const conditions = { page, searchKey: goodsSn, dimensions: 'number' }
    const { rows, total } = await getGoodsWithCounts(place(), conditions)
    tally.learn(rows, storehouseId)
    if (page >= total) break
  }
  return tally.goodsOf(goodsSn)
}

type Hit = { goodsSn: string; unitId?: number } | 'unknown' | 'declined'

/** The short way may know only the barcodes of SKUs. That of a box is then found as in a sale. */
async function findUnits(code: string, storehouseId: number) {
  const units = await getUnitsOfCode(code, storehouseId)
  if (units.length > 0) return units
  const match = await lookUpBarcode(code, { source: {}, partyId: 0, storehouseId })
  return match.type === 'barcode' ? match.units : []
}

async function lookUpOnline(share: Share, code: string): Promise<Hit> {
  const units = await findUnits(code, share.place().header.storehouseId)
  const skus = uniqueArray(units, 'goodsSn')
  if (skus.length === 0) return 'unknown'
  const chosen = skus.length === 1 ? skus[0] : await pickOneGoods({ keyword: code })
  if (!chosen) return 'declined'
  const { goodsSn } = chosen
  const unitId = units.find((unit) => unit.goodsSn === goodsSn)?.unitId
  const goods = await findGoods(share, goodsSn)
  if (unitId && !goods?.unitList.some((unit) => unit.unitId === unitId)) {
    await share.loadUnits(goodsSn)
  }
  return { goodsSn, unitId }
}

async function lookUpOffline({ tally }: Share, code: string): Promise<Hit> {
  const record = await findOffline(code).catch(() => undefined)
  if (!record?.isOnSale) return 'unknown'
  tally.learn([record.goods])
  return { goodsSn: record.goods.goodsSn, unitId: record.unitId }
}

/** Gives the function that counts one more of the unit that a code stands for, and answers its goods. */
export function createScanning(share: Share) {
  const { tally } = share
  /** By the time of reading: codes that have waited behind a message are handled all at once. */
  const lastReadAt = new Map<string, number>()

  async function count(code: string, readAt: number): Promise<CountedGoods | undefined> {
    const isOffline = share.isOffline()
    if (isOffline && readAt - (lastReadAt.get(code) ?? 0) < SAME_CODE_REST_MS) return undefined
    const hit = await (isOffline ? lookUpOffline : lookUpOnline)(share, code)
    if (hit === 'declined') return undefined
    await tally.idle()
    const goods = hit === 'unknown' ? undefined : tally.goodsOf(hit.goodsSn)
    const unit = goods?.unitList.find(({ unitId }, position) =>
      hit !== 'unknown' && hit.unitId !== undefined ? unitId === hit.unitId : position === 0,
    )
    if (!goods || !unit) throw new RequestError('refused', { message: `找不到 ${code} 的商品` })

    const wanted = add(unit.quantity, 1)
    const outcome = judgeQuantity(wanted, unit, goods.unitList, { kind: 'count' })
    if (isRefusal(outcome)) return void isTaken(outcome)
    await tally.change(goods.goodsSn, (now) => withQuantity(now, unit.unitId, wanted), true)
    lastReadAt.set(code, readAt)
    return tally.goodsOf(goods.goodsSn)
  }

  // She is looking at the shelf: whatever keeps a scan from counting must stop her.
  return (code: string, readAt = Date.now()) =>
    count(code.trim(), readAt).catch(async (error: unknown) => {
      if (!isRequestFailure(error)) throw error
      if (isRefused(error)) await reportNotAdded(error.message)
      else await reportNotAdded(...lostCode(code, error))
      return undefined
    })
}

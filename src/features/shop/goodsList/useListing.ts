/*
 * Puts goods on sale, takes them off and synchronises them, either for the ticked rows or for all
 * goods. Ticked goods travel in a single request through dealGoods. For all goods, dealAllGoods
 * first fetches the ids and then has dealALLGoodsTask send them chunk by chunk with progress.
 * Synchronising asks for the parts to renew and then joins one of these two paths. Putting on sale
 * passes the weight check first on both paths.
 */
import { commodityPutOffSale, commodityPutOnSale } from '@/domain/goods/publishing/api'
import { takenOffText } from '@/domain/goods/rules/draft/publishing'
import { chunkArray } from '@/foundation/core/collections/collections'
import { accepted, isRefused } from '@/foundation/core/http'
import { setAliLog } from '@/foundation/core/log'
import { markStale, showAlert, showConfirm, toastShow, whileHere } from '@/foundation/platform'
import { runInTurn } from '@/foundation/services/progress/runInTurn'
import {
  changeListing,
  countsWeight,
  getAllGoodsIds,
  GOODS_AT_ONCE,
  type ListingState,
  synchroniseGoods,
} from '../goodsApi'
import { confirmMissingWeight } from '../missingWeight'
import { overwriteQuestion } from '../rules/synchronising'
import { pickSyncParts, syncQuestion } from '../syncParts'
import type { ShopGoodsRow } from '../types'
import { succeeds, tellFlashSaleNote } from './tellOutcome'

/**
 * Numbered as dealGoods counts its states; dealAllGoods has its own list, with the first two the
 * other way round.
 */
const NAMES = { 0: '下架', 1: '上架', 2: '同步' } as const

/** The user may be about to sell goods that are delivered by weight and have none. */
async function passesWeightCheck(spuIds?: number[]): Promise<boolean> {
  // Without ids the question covers all goods, and the filter below then carries no spuIds at all.
  // When weight does not count, the check passes without asking the user.
  if (!(await whileHere(countsWeight(spuIds)))) return true
  return confirmMissingWeight({
    isOnSale: 0,
    setDeliveryTemplateStatus: 1,
    ...(spuIds && { spuIds }),
  })
}

/** Puts goods into the shop, takes them out of it and brings them up to date with the catalogue. */
export function useListing(selected: () => readonly ShopGoodsRow[]) {
  const spuIds = () => selected().flatMap(({ spuId }) => spuId ?? [])

  async function dealGoods(state: ListingState, synType?: string) {
    const rows = selected()
    if (spuIds().length === 0) return toastShow('请选择商品操作')
    // Stops only when every ticked row is off sale. A mixed selection goes on with all its ids,
    // those already off sale included.
    if (state === 0 && rows.every(({ isOnSale }) => isOnSale === 0)) {
      return showAlert('请选择已上架的商品！')
    }
    if (state === 1) {
      // Logged before the checks, so attempts that are turned down count too. The value is 0 when
      // no ticked row is on sale.
      setAliLog('deal_goods_sj_', String(rows.find(({ isOnSale }) => isOnSale)?.isOnSale ?? 0))
      if (rows.every(({ isOnSale }) => isOnSale)) return showAlert('请选择已下架的商品！')
      if (!(await passesWeightCheck(spuIds()))) return
    }
    if (state === 0) tellFlashSaleNote()
    const request = changeListing(state, spuIds(), synType)
    if (await succeeds(NAMES[state], request, state === 1)) markStale('shopGoods')
  }

  /** Unlike for chosen goods, 0 puts on sale and 1 takes off. */
  async function dealAllGoods(state: 0 | 1 | 2, synType?: string) {
    const name = ['上架', '下架', '同步'][state] ?? ''
    // Synchronising passes undefined in place of a sale state, because goods on sale and off sale
    // are both wanted.
    const ids = await whileHere(getAllGoodsIds(state === 2 ? undefined : state))
    if (ids.length === 0) {
      await showAlert(`没有找到可以${name}的商品!`)
      // The shown rows may have led the user to expect such goods, so the list is renewed although
      // nothing was sent.
      return markStale('shopGoods')
    }
    const buttons = ['取消', '确认同步'] as const
    if (state === 2 && !(await showConfirm(overwriteQuestion(synType), { buttons }))) return
    // Filled chunk by chunk while goods are taken off sale, so the closing message can name the
    // flash sale goods of the whole run.
    const inFlashSale: string[] = []
    async function work(chunk: number[]) {
      if (state === 0) return accepted(await commodityPutOnSale(chunk))
      if (state === 2) return synchroniseGoods(chunk, synType ?? '')
      const taken = accepted(await commodityPutOffSale(chunk))
      return inFlashSale.push(...(taken?.flashSaleGoodsSnList ?? []))
    }
    // A function, not a text, because the array is still empty here and is complete only after the
    // last chunk.
    const success = () => (inFlashSale.length > 0 ? takenOffText(inFlashSale) : `${name}成功`)
    await dealALLGoodsTask(name, ids, work, success)
  }

  /** What was sent before a failure stays changed, so the list is stale in any case. */
  async function dealALLGoodsTask(
    name: string,
    ids: number[],
    work: (chunk: number[]) => Promise<unknown>,
    success: () => string,
  ) {
    try {
      const items = chunkArray(ids, GOODS_AT_ONCE)
      await runInTurn({ text: `正在${name}`, items, size: (chunk) => chunk.length, work })
      await showAlert(success())
    } catch (error) {
      // Only refusals become a message. Other errors are thrown on, and the list is still marked
      // stale on the way out.
      if (!isRefused(error)) throw error
      await showAlert(`${name}失败，${error.message}`)
    } finally {
      markStale('shopGoods')
    }
  }

  async function synGoods(isSynAll: boolean) {
    // Ticks matter only when chosen goods are synchronised. The check comes before the parts are
    // picked, so the user does not answer questions for nothing.
    if (!isSynAll && selected().length === 0) return toastShow('请选择商品操作')
    const parts = await pickSyncParts()
    if (!parts || !(await showConfirm(syncQuestion(parts.text)))) return
    return isSynAll ? dealAllGoods(2, parts.synType) : dealGoods(2, parts.synType)
  }

  async function uploadAllGoods() {
    const question = '【全部上架】操作会将本地所有启用的商品（包括单品）上架至Brindle，是否继续？'
    // The weight check comes before the question, and a no to either ends the action before any id
    // is fetched.
    if ((await passesWeightCheck()) && (await showConfirm(question))) await dealAllGoods(0)
  }

  async function removeAllGoods() {
    const question = '【全部下架】操作会将Brindle上所有的商品（包括单品）都下架，是否继续？'
    if (await showConfirm(question)) await dealAllGoods(1)
  }

  return { dealGoods, synGoods, uploadAllGoods, removeAllGoods }
}

/*
 * Turns point earning on or off for a whole category under one rule. The category becomes a set of
 * ids, these become goods ids, and the goods go to the back end in chunks behind a progress
 * display that can stop them. The direction is settled once, before the first chunk.
 */
import { withProgress } from '@/foundation/services'
import { StatusCode } from '@/foundation/core/http'
import { identified } from '@/foundation/core/http/identified'
import { getCategoryChildIds } from '@/foundation/core/collections/categories'
import { getCategoryList } from '@/domain/goods/api/dictionaries'
import { showAlert, toastShow, withSpinner } from '@/foundation/platform'
import { getAllQueryIds, updateClientPointGoods } from './api'
import type { PointCategory } from '../types'

const STEP_SIZE = 100

/**
 * The first test keeps out an empty category, where 0 goods of 0 would otherwise count as wholly
 * earning.
 */
export const earnsWholly = ({ spuCount = 0, spuClientPointGoodsNum }: PointCategory) =>
  spuCount > 0 && spuCount === spuClientPointGoodsNum

/** Without its id, a category would pass for the goods without one. */
export async function categoryIdsOf(category: PointCategory) {
  const { id } = identified(category, 'id')
  return id > 0 ? getCategoryChildIds(await getCategoryList(), id) : '-1'
}

/** Sends the goods a chunk at a time. Gives why it ended early; what was sent stays changed. */
export function dealALLGoodsTask(ruleId: number, goodsIds: number[], isAdding: boolean) {
  // Set by the stop callback and read only before a chunk, so a request already sent is waited
  // for.
  let isStopForce = false

  async function sendChunks(report: (fraction: number) => void) {
    // Each chunk waits for the one before, so a refusal keeps the later ones from being sent.
    for (let start = 0; start < goodsIds.length; start += STEP_SIZE) {
      if (isStopForce) return '已终止任务'
      const chunk = goodsIds.slice(start, start + STEP_SIZE)
      const change = isAdding ? { applyGoodsIds: chunk } : { unapplyGoodsIds: chunk }
      const { statusCode, content } = await updateClientPointGoods({ ...change, ruleId })
      if (statusCode !== StatusCode.success) return `失败，${content ?? ''}`
      // Counts the real chunk length: 250 goods report 0.4, 0.8 and 1, where full steps would pass
      // 1.
      report((start + chunk.length) / goodsIds.length)
    }
    return undefined
  }

  return withProgress('正在处理中...', sendChunks, { stop: () => (isStopForce = true) })
}

/** When all its goods earn points, none will; otherwise all will. */
export async function addAllGoodsToPointMethod(ruleId: number, category: PointCategory) {
  // One spinner covers both lookups, since the second is chained inside it.
  const goodsIds = await withSpinner(categoryIdsOf(category).then(getAllQueryIds))
  if (goodsIds.length === 0) return toastShow('该分类暂无商品')
  const isAdding = !earnsWholly(category)
  const earlyEnd = await dealALLGoodsTask(ruleId, goodsIds, isAdding)
  if (earlyEnd) await showAlert(earlyEnd)
  else toastShow(isAdding ? '添加成功' : '取消成功')
}

import { unlessFailed } from '@/foundation/core/http'
import { getWechatShopBaseConfig } from './api'
import { parseLabels } from './rules/labels'
import type { LabelFlag } from './types'

export interface ShopLabel {
  value: LabelFlag
  /** As the shop calls it. */
  text: string
}

/** The three labels of the shop's goods. Without the shop's settings they have their usual names. */
export async function getShopLabels(): Promise<ShopLabel[]> {
  const config = await unlessFailed(getWechatShopBaseConfig())
  const { best, hot, new: fresh } = parseLabels(config?.commodityLabelMap)
  return [
    { value: 'isBest', text: best.realName },
    { value: 'isHot', text: hot.realName },
    { value: 'isNew', text: fresh.realName },
  ]
}

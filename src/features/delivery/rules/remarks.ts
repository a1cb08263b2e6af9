import { parseJson } from '@/foundation/core/text/texts'
import type { RemarkColumn, RemarkConfig } from '../expressTypes'

export const LONGEST_REMARK = 200
const LAST_PLACE = 1_000_000

export const toShowOrder = (typed: number | null | undefined) =>
  typed == null ? undefined : Math.min(Math.max(Math.trunc(typed), 0), LAST_PLACE)

/** A quick remark is added to what is there. */
export function withQuickRemark(remark: string, quick: string): string {
  return [remark.trimEnd(), quick].filter(Boolean).join(' ').slice(0, LONGEST_REMARK)
}

export function remarkConfigOf(json: string | undefined): RemarkConfig {
  if (!json) return { columns: ['goodsName', 'quantity'] }
  const config: RemarkConfig = { ...Object(parseJson(json)) }
  return Array.isArray(config.columns) ? config : { ...config, columns: undefined }
}

const SAMPLE_GOODS: Partial<Record<string, string>>[] = [
  { goodsName: '纯棉T恤', goodsSn: 'TX001', specs: '白色/L', quantity: '2件', price: '59.00' },
  { goodsName: '帆布鞋', goodsSn: 'FB208', specs: '黑色/40', quantity: '1双', price: '129.00' },
]

/** The remark that a setting would make of two goods items. */
export function previewOf({ columns = [], linefeed }: RemarkConfig, offered: RemarkColumn[]) {
  const nameOf = (key: string) => offered.find(({ ename }) => ename === key)?.cname ?? key
  const items = SAMPLE_GOODS.map((goods) => columns.map((key) => goods[key] ?? nameOf(key)))
  return columns.length ? items.map((item) => item.join(' ')).join(linefeed ? '\n' : '；') : ''
}

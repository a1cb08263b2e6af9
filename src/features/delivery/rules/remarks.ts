import { parseJson } from '@/foundation/core/text/texts'
import type { RemarkColumn, RemarkConfig } from '../expressTypes'

export const LONGEST_REMARK = 200
const LAST_PLACE = 1_000_000

export const toShowOrder = (typed: number | null | undefined) =>
  typed == null ? undefined : Math.min(Math.max(Math.trunc(typed), 0), LAST_PLACE)

/** A quick remark is added to what is there, or nothing given where that becomes too long. */
export function withQuickRemark(remark: string, quick: string): string | undefined {
  const both = [remark.trimEnd(), quick].filter(Boolean).join(' ')
  return both.length > LONGEST_REMARK ? undefined : both
}

export function remarkConfigOf(json: string | undefined): RemarkConfig {
  if (!json) return { columns: ['goodsName', 'quantity'] }
  const config: RemarkConfig = { ...Object(parseJson(json)) }
  return Array.isArray(config.columns) ? config : { ...config, columns: undefined }
}

/** A goods item's texts by column. */
type RemarkItem = Partial<Record<string, string>>

export function composeRemark({ columns = [], linefeed }: RemarkConfig, items: RemarkItem[]) {
  const texts = items.map((item) => columns.flatMap((key) => item[key] || []).join(' '))
  return texts.filter(Boolean).join(linefeed ? '\n' : '；')
}

const SAMPLE_GOODS: RemarkItem[] = [
  { goodsName: '纯棉T恤', goodsSn: 'TX001', specs: '白色/L', quantity: '2件', price: '59.00' },
  { goodsName: '帆布鞋', goodsSn: 'FB208', specs: '黑色/40', quantity: '1双', price: '129.00' },
]

/** The remark of two sample goods. A column for which they have no text shows its name. */
export function previewOf(config: RemarkConfig, offered: RemarkColumn[]) {
  const names = Object.fromEntries(offered.map(({ ename, cname }) => [ename, cname ?? ename]))
  const items = SAMPLE_GOODS.map((goods) => ({ ...names, ...goods }))
  return composeRemark(config, items)
}

import { diraServices, figuresOf, withoutEmptyFields } from '@/foundation/core/http'
import { getUserConfig, saveOrUpdateUserConfig } from '@/foundation/core/commonDataInterface'
import { isRecord } from '@/foundation/core/keyValueStore'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type { StoredColumn } from './rules/layout'

export interface ReportPage<Row> {
  rows: Row[]
  /** The number of pages. */
  total: number
  /** The number of rows on all pages, where it is told. */
  records?: number
  /** Sums that came with the page. */
  summary?: Record<string, unknown>
}

interface Sending {
  sends: 'form' | 'json'
  inCloud?: boolean
  ignoreError?: boolean
}

async function ask(path: string, query: object, { sends, inCloud, ignoreError }: Sending) {
  const address = inCloud ? ServerConfig.cloudServer + path : path
  const [postForm, postJson] = inCloud
    ? [diraServices.fullPathPostEncode, diraServices.fullPathHttpPost]
    : [diraServices.postEncode, diraServices.post]
  type Reply = Record<string, unknown>
  const reply = figuresOf(
    sends === 'form'
      ? await postForm<Reply>(address, withoutEmptyFields(query), { ignoreError })
      : await postJson<Reply>(address, query, { ignoreError }),
  )
  return isRecord(reply.object) ? reply.object : reply
}

/** A page of a report, whether its rows stand at the top of the reply or in its `object`. */
export async function getReportPage<Row>(path: string, query: object, sending: Sending) {
  const { rows, total, records, summary } = await ask(path, query, sending)
  const page: ReportPage<Row> = {
    rows: Array.isArray(rows) ? rows : [],
    total: Number(total) || 0,
    records: typeof records === 'number' ? records : undefined,
    summary: isRecord(summary) ? summary : undefined,
  }
  return page
}

export const getReportSums = (path: string, query: object, inCloud?: boolean) =>
  ask(path, query, { sends: 'json', inCloud })

/** The user's arrangement of a table's columns. One that is damaged counts as none. */
export async function getColumnLayout(configKey: string): Promise<StoredColumn[]> {
  const text = await getUserConfig(configKey, { device: null, ignoreError: true })
  try {
    const stored: unknown = JSON.parse(text ?? '[]')
    return Array.isArray(stored) ? stored.filter(isRecord).map(toStoredColumn) : []
  } catch {
    return []
  }
}

const toStoredColumn = ({ value, checked }: Record<string, unknown>): StoredColumn => ({
  value: String(value),
  checked: checked === true,
})

export const saveColumnLayout = (configKey: string, columns: readonly StoredColumn[]) =>
  saveOrUpdateUserConfig(configKey, columns, { device: null })

import {
  StatusCode,
  type Envelope,
  type OptionListPage,
  type RowsPage,
} from '@/foundation/core/http/replies'

export function ok(): Envelope
export function ok<Payload>(object: Payload, content?: string): Envelope<Payload>
export function ok(object?: unknown, content = '操作成功'): Envelope<unknown> {
  return { statusCode: StatusCode.success, content, object }
}

/** Thrown to say no. Whatever the request has written is taken back. */
export class Refusal extends Error {
  readonly statusCode: number
  readonly status: number
  readonly object: unknown

  constructor(
    content: string,
    details: { statusCode?: number; status?: number; object?: unknown } = {},
  ) {
    super(content)
    this.statusCode = details.statusCode ?? StatusCode.failure
    this.status = details.status ?? 200
    this.object = details.object
  }
}

export function refuse(content: string, details?: ConstructorParameters<typeof Refusal>[1]): never {
  throw new Refusal(content, details)
}

export function checkLockVersion(stored: number, sent: number | undefined): void {
  if (stored === sent) return
  refuse('数据已被其他账号修改', { statusCode: StatusCode.changedMeanwhile, status: 409 })
}

export interface Paging {
  page: number
  size: number
  offset: number
}

/** Bounded, so that an offset is always a whole number that the database takes. */
const toCount = (sent: number) => Math.min(Math.max(1, Math.floor(sent)), 10_000_000)

export function paging(page = 1, size = 20): Paging {
  const sound = { page: toCount(page), size: toCount(size) }
  return { ...sound, offset: (sound.page - 1) * sound.size }
}

export const sliceOf = <Row>(rows: Row[], { offset, size }: Paging) =>
  rows.slice(offset, offset + size)

/** `rows` are those of the page; `count` is the number of rows on all pages. */
export function rowsPage<Row>(rows: Row[], count: number, { page, size }: Paging): RowsPage<Row> {
  return { rows, page, total: Math.ceil(count / size) }
}

export function optionListPage<Row>(
  rows: Row[],
  count: number,
  { size }: Paging,
): OptionListPage<Row> {
  return { optionList: rows, totalPage: Math.ceil(count / size) }
}

import { RequestError } from './requestError'
import type { Sent } from './sent'

const has = <Row extends object, Key extends keyof Row>(
  row: Row,
  key: Key,
): row is Row & Required<Pick<Row, Key>> => row[key] != null

/**
 * For what can only be done to a record that the cloud has named, such as opening or sending it. One
 * without its id is listed all the same.
 */
export function identified<Row extends object, Key extends keyof Row>(row: Row, key: Key) {
  if (has(row, key)) return row
  throw new RequestError('badReply')
}

/** A row to choose. What has no id can neither be chosen nor be named by a record. */
export const withId = <Row extends Sent<{ id: number; name: string }>>(row: Row) =>
  row.id ? { ...row, id: row.id, name: row.name ?? '' } : []

export const withIds = <Row extends Sent<{ id: number; name: string }>>(rows?: Row[] | null) =>
  (rows ?? []).flatMap(withId)

/** The same of one option, whose id is `val` and may come as a text. */
export const toOption = ({ val, text }: Sent<{ val: number | string; text: string }>) =>
  val == null ? [] : { val: Number(val), text: text ?? '' }

/** The same of records whose blank has the id 0. */
export const isStored = ({ id }: { id: number }) => id !== 0

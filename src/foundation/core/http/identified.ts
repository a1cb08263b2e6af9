import { RequestError } from './requestError'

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

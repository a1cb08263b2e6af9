/** What a remote request asks for. It travels as four texts. */
export interface RemoteRequest {
  orderSn: string
  orderType: string
  printTimes: string
  printSortConfig: string
}

export interface ReceivedItem extends RemoteRequest {
  pushCode: string
}

export const MOST_COPIES = 10

export function copiesProblem(typed: string): string | undefined {
  if (!/^\d+$/.test(typed)) return '请输入非负整数!'
  return Number(typed) > MOST_COPIES ? '打印份数不能超过10份！' : undefined
}

/** The print side calls the screens' descending order "asc", and the other "des". */
export function printSortConfigOf(sort: Record<string, unknown> = {}): string {
  const { property, groupSort } = sort
  if (Object.keys(sort).length === 0) return '&'
  if (property === 'detail') return 'detail&des'
  const field = property === 'goodsSn' || property === 'name' ? property : 'goodName'
  return `${field}&${groupSort === true ? 'asc' : 'des'}`
}

export function countPathOf(orderSn: string): string | undefined {
  if (/XS|XT/.test(orderSn)) return '/admin/inner/sale/addPrintCounts.ac'
  if (orderSn.includes('DB')) return '/admin/inner/storehouse/storeTransferOrder/addPrintCounts.ac'
  return orderSn.includes('CK') ? '/admin/inner/storehouse/wout/addPrintCounts.ac' : undefined
}

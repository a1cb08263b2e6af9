import { halfWidth } from '@/foundation/core/numbers/numberInput'
import type { SerialNoChange, SerialRow } from '../../types/stock'

const MAX_LENGTH = 32
const MAX_GENERATED = 100

export interface SerialEntry {
  sn: string
  remark: string
}

/** The serial numbers of a SKU in one warehouse, and its stock there. */
export interface SerialGroup {
  storehouseId: number
  storehouseName: string
  storeNumber?: number
  serialNo: SerialEntry[]
}

/** One group for each warehouse, in the order of their first rows. */
export function getSNListArray(rows: SerialRow[]): SerialGroup[] {
  const groups = new Map<number, SerialGroup>()
  for (const { storehouseId, storehouseName, number: storeNumber, serialNo, remark } of rows) {
    const group = groups.get(storehouseId) ?? {
      storehouseId,
      storehouseName,
      storeNumber,
      serialNo: [],
    }
    if (serialNo) group.serialNo.push({ sn: serialNo, remark: remark ?? '' })
    groups.set(storehouseId, group)
  }
  return [...groups.values()]
}

/** Each line is a serial number, and after a blank its remark. Scanners read the number in ASCII. */
export function parseSerialLines(text: string): SerialEntry[] {
  return text.split('\n').flatMap((line) => {
    const [sn, ...words] = line.trim().split(/\s+/)
    return sn ? { sn: halfWidth(sn), remark: words.join(' ') } : []
  })
}

const entryOf = (entries: SerialEntry[], sn: string) => entries.find((entry) => entry.sn === sn)

/** Why these entries cannot be added to `target`, which is one of `groups`. */
export function findSerialFault(added: SerialEntry[], target: SerialGroup, groups: SerialGroup[]) {
  if (added.length === 0) return '请在输入框填写序列号或者通过右上角按钮扫码添加序列号'
  for (const [position, { sn }] of added.entries()) {
    const holder = groups.find((group) => entryOf(group.serialNo, sn))
    if (sn.length > MAX_LENGTH) return '序列号长度不能够超过32'
    if (holder === target || entryOf(added.slice(0, position), sn)) return '序列号不能重复'
    if (holder) return `添加的序列号（${sn}）已存在于其他仓库（${holder.storehouseName}）`
  }
  const { storeNumber = Infinity } = target
  const fits = target.serialNo.length + added.length <= storeNumber
  return fits ? undefined : `序列号个数不能超过库存数量（${storeNumber}）`
}

export interface SerialRule {
  prefix: string
  startNumber: string
  quantity: string
}

/** What is wrong with a field of the generator. */
export const serialRuleFaults: Record<keyof SerialRule, (text: string) => string | false> = {
  prefix: (text) => !/^\w{0,10}$/.test(text) && '前缀不得大于10位且由英文、数字、下划线组成',
  startNumber: (text) => !/^\d{1,10}$/.test(text) && '起始号不得大于10位且不能为空',
  quantity: (text) =>
    !(/^\d{1,3}$/.test(text) && Number(text) >= 1 && Number(text) <= MAX_GENERATED) &&
    '请填写个数，不得大于100或者小于等于0',
}

/** The width of the start number pads the others, and never cuts them. */
export function generateSerialNos({ prefix, startNumber, quantity }: SerialRule): SerialEntry[] {
  return Array.from({ length: Number(quantity) }, (_, step) => ({
    sn: prefix + String(Number(startNumber) + step).padStart(startNumber.length, '0'),
    remark: '',
  }))
}

export function serialChanges(before: SerialGroup[], after: SerialGroup[]): SerialNoChange[] {
  return after.flatMap(({ storehouseId, serialNo: entries }) => {
    const held = before.find((group) => group.storehouseId === storehouseId)?.serialNo ?? []
    const as = (change: SerialNoChange['change'], list: SerialEntry[]) =>
      list.map(({ sn, remark }) => ({ storehouseId, serialNo: sn, remark, change }))
    const removed = held.filter(({ sn }) => !entryOf(entries, sn))
    const added = entries.filter(({ sn }) => !entryOf(held, sn))
    const remarked = entries.filter(
      ({ sn, remark }) => (entryOf(held, sn)?.remark ?? remark) !== remark,
    )
    return [...as('removed', removed), ...as('added', added), ...as('remarked', remarked)]
  })
}

/** Fresh groups that show the stored ones after the changes. */
export function withSerialChanges(groups: SerialGroup[], changes: SerialNoChange[]): SerialGroup[] {
  return groups.map((group) => {
    const remarks = new Map(group.serialNo.map(({ sn, remark }) => [sn, remark]))
    for (const { storehouseId, serialNo, remark, change } of changes) {
      if (storehouseId !== group.storehouseId) continue
      if (change === 'removed') remarks.delete(serialNo)
      else if (change === 'added' || remarks.has(serialNo)) remarks.set(serialNo, remark)
    }
    return { ...group, serialNo: [...remarks].map(([sn, remark]) => ({ sn, remark })) }
  })
}

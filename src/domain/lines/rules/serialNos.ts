import { halfWidth } from '@/foundation/core/numbers/numberInput'
import type { LineSerialNo } from './types'

export interface SerialRow extends LineSerialNo {
  storehouseId?: number
  storehouseName?: string
  /** In a saved order: the goods and the line that it is bound to. */
  goodsSn?: string
  ordersDtId?: number
}

/** A serial number and the key of the line that it was chosen for. */
interface ChosenSerialNo extends LineSerialNo {
  timeStamp: number
}

/** A chosen number is given up, whichever line had it. A free one goes to this line. */
export function toggleSerialNo(
  chosen: readonly ChosenSerialNo[],
  { serialNo, remark }: LineSerialNo,
  timeStamp: number,
): ChosenSerialNo[] {
  const others = chosen.filter((other) => other.serialNo !== serialNo)
  return others.length < chosen.length ? others : [...chosen, { serialNo, remark, timeStamp }]
}

export function serialNosOfLine(chosen: readonly ChosenSerialNo[], key: number): LineSerialNo[] {
  return chosen
    .filter(({ timeStamp }) => timeStamp === key)
    .map(({ serialNo, remark }) => ({ serialNo, remark }))
}

export const LONGEST_SERIAL_NO = 32

/** A row holds a number and, after a blank, its remark. Scanners read the number in ASCII. */
export function typedSerialNo(row: string): LineSerialNo & { remark: string } {
  const [serialNo = '', remark = ''] = row.split(/\s+/)
  return { serialNo: halfWidth(serialNo), remark }
}

/**
 * Adds typed numbers, one a row, to the `own` ones of a line of that quantity. `others` are those of
 * the goods' other lines. `fault` tells the last row not taken.
 */
export function addTypedSerialNos(
  text: string,
  line: {
    own: readonly LineSerialNo[]
    others: readonly LineSerialNo[]
    quantity: number
    quantityName?: string
  },
) {
  const own = new Map(line.own.map((serial) => [serial.serialNo, serial]))
  let fault: string | undefined
  for (const row of text.split('\n')) {
    const { serialNo, remark } = typedSerialNo(row)
    if (own.has(serialNo) || line.others.some((other) => other.serialNo === serialNo)) {
      if (own.has(serialNo) && remark) own.set(serialNo, { serialNo, remark })
      fault = '序列号不能重复'
    } else if (serialNo.length > LONGEST_SERIAL_NO) {
      fault = `序列号长度不能够超过${LONGEST_SERIAL_NO}`
    } else if (serialNo && line.quantity - own.size < 1) {
      fault = `添加的序列号数量不能超过${line.quantityName ?? '购买数量'}`
      break
    } else if (serialNo) {
      own.set(serialNo, { serialNo, remark })
    }
  }
  return { serialNos: [...own.values()], fault }
}

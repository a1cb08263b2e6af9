import type { LineSerialNo } from './types'

export interface SerialRow extends LineSerialNo {
  storehouseId: number
  storehouseName: string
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

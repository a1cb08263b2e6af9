/*
 * Lets the user bind serial numbers to the lines of an order, by tapping or by scanning. The lines
 * share one flat list of chosen numbers, each marked with the timeStamp of the line that owns it,
 * and toggling acts for the current line. Too many numbers only bring a warning at first; result
 * refuses them, and otherwise sorts the list back by line.
 */
import { computed, ref, shallowRef } from 'vue'
import { scanCode, useScanner } from '@/foundation/services'
import { uniqueArray } from '@/foundation/core/collections/collections'
import { showAlert, toastShow, useLoad } from '@/foundation/platform'
import { matchesKeyword, useUnsavedGuard } from '@/foundation/widgets'
import type { SerialChoice, SerialNosByLine } from '../../rules/policy'
import { serialNosOf } from '../../rules/lines'
import { serialNosOfLine, toggleSerialNo } from '../../rules/serialNos'
import type { LineSerialNo, OrderLine } from '../../rules/types'
import { getOfferedSerialNos } from '../../serialNoApi'

/**
 * Only these fields are needed, so lines that lie in no LineStore fit as well.
 */
type SerialLine = Pick<
  OrderLine,
  | 'timeStamp'
  | 'goodsSn'
  | 'name'
  | 'quantity'
  | 'unitName'
  | 'isGift'
  | 'saleSerialNos'
  | 'rejectSerialNos'
>

export interface LineSerialChoice extends Omit<SerialChoice, 'lines'> {
  lines: readonly SerialLine[]
}

export function useSerialChoice({
  lines,
  timeStamp,
  context,
  side,
  togglesByCode,
}: LineSerialChoice) {
  // An unknown timeStamp falls back to the first line; without lines this is undefined, and toggle
  // does nothing.
  const line = shallowRef(lines.find((other) => other.timeStamp === timeStamp) ?? lines[0])
  const chosenAtOpening = lines.flatMap((owner) =>
    serialNosOf(owner).map((serial) => ({ ...serial, timeStamp: owner.timeStamp })),
  )
  const chosen = shallowRef(chosenAtOpening)
  useUnsavedGuard(() => chosen.value)

  let loading: Promise<unknown> = Promise.resolve()
  const offered = useLoad(async () => {
    const request = getOfferedSerialNos(line.value?.goodsSn ?? '', context, side)
    loading = request
    // One that has left the warehouse since it was chosen stays listed, so that it can be given up.
    return uniqueArray<LineSerialNo>([...(await request), ...chosenAtOpening], 'serialNo')
  })

  const keyword = ref('')
  const rows = computed(() =>
    (offered.data.value ?? []).filter((row) => matchesKeyword(keyword.value, row.serialNo)),
  )

  const chosenOf = (owner: SerialLine) => serialNosOfLine(chosen.value, owner.timeStamp)
  const hasTooMany = (owner: SerialLine) => chosenOf(owner).length > owner.quantity
  const ownerKeys = computed(
    () => new Map(chosen.value.map((serial) => [serial.serialNo, serial.timeStamp])),
  )
  const ownerOf = (serialNo: string) =>
    lines.find((owner) => owner.timeStamp === ownerKeys.value.get(serialNo))

  function toggle(serial: LineSerialNo) {
    if (!line.value) return
    chosen.value = toggleSerialNo(chosen.value, serial, line.value.timeStamp)
    // The extra number stays chosen: a third one for a quantity of 2 brings the toast, and result
    // then gives nothing.
    if (!hasTooMany(line.value)) return
    toastShow(side ? '选择的序列号数量不能超过退货数量' : '选择的序列号数量不能超过销售数量')
  }

  function toggleByCode(serial: LineSerialNo) {
    const { serialNo } = serial
    // The toast comes before the toggle, as ownerOf must still see the old choice to tell choosing
    // from giving up.
    toastShow(`${ownerOf(serialNo) ? '已取消选择序列号' : '已选择序列号'}${serialNo}`)
    toggle(serial)
  }

  async function chooseByCode(code: string) {
    await loading
    const serial = offered.data.value?.find((row) => row.serialNo === code)
    // For sentBack an unknown code is passed over silently; otherwise the user is told.
    if (!serial && side === 'sentBack') return
    if (!serial) toastShow('找不到该序列号')
    else if (togglesByCode) toggleByCode(serial)
    else if (ownerOf(code)) toastShow(`已选择序列号${code}`)
    else toggle(serial)
  }
  const scanner = useScanner(chooseByCode)

  async function scanSerialNo() {
    const code = await scanCode({ failure: '序列号扫码失败！' })
    if (code) scanner.take(code)
  }

  /** Fewer numbers than pieces will do here: the save asks about those. */
  function result(): SerialNosByLine | undefined {
    // Lines without a number get an entry too, so the caller can clear those they had.
    if (!lines.some(hasTooMany)) return new Map(lines.map((own) => [own.timeStamp, chosenOf(own)]))
    void showAlert('选择的序列号数量不符合要求')
    return undefined
  }

  return {
    line,
    offered,
    keyword,
    rows,
    chosenOf,
    hasTooMany,
    ownerOf,
    toggle,
    scanSerialNo,
    result,
  }
}

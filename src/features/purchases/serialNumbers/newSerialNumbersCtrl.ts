/*
 * Collects the serial numbers for one line, typed or scanned, and hands them back keyed by the
 * line's timeStamp. Typing, scanning and the final result all go through add, which checks against
 * the line's own numbers, those of the other lines and the quantity.
 */
import { ref, shallowRef } from 'vue'
import { serialNosOf } from '@/domain/lines/rules/lines'
import type { SerialChoice, SerialNosByLine } from '@/domain/lines/rules/policy'
import { addTypedSerialNos } from '@/domain/lines/rules/serialNos'
import type { LineSerialNo } from '@/domain/lines/rules/types'
import { showAlert, toastShow } from '@/foundation/platform'
import { scanCode, useScanner } from '@/foundation/services'
import { useUnsavedGuard } from '@/foundation/widgets'

/** The serial numbers that the pieces of one bought line bring, typed or scanned. */
export function useNewSerialNos({ lines, timeStamp }: SerialChoice) {
  const line = lines.find((other) => other.timeStamp === timeStamp)
  const others = lines.filter((other) => other !== line).flatMap(serialNosOf)
  // If no line has this timeStamp, the quantity is 0 and the list starts empty.
  const quantity = line?.quantity ?? 0
  const serialNos = shallowRef(line ? serialNosOf(line) : [])
  const typed = ref('')
  useUnsavedGuard(() => [serialNos.value, typed.value.trim()])

  /** Answers whether all of it was taken. */
  function add(text: string): boolean {
    const own = serialNos.value
    const added = addTypedSerialNos(text, { own, others, quantity })
    serialNos.value = added.serialNos
    if (added.fault) toastShow(added.fault)
    // A fault with nothing taken keeps the text for correction. If own grows from 2 to 3 despite a
    // fault, the box is cleared, yet the answer is still false.
    if (added.serialNos.length > own.length || !added.fault) typed.value = ''
    return !added.fault
  }

  function addTyped() {
    if (typed.value) add(typed.value)
    else void showAlert('请在输入框填写序列号或者通过右上角按钮扫码添加序列号')
  }

  // The scanned code joins the text in the box as a new line, so both are judged together.
  const { take } = useScanner((code) => void add(`${typed.value}\n${code}`))

  async function scan() {
    const code = await scanCode({ failure: '序列号扫码失败！' })
    if (code) take(code)
  }

  function remove(gone: LineSerialNo) {
    serialNos.value = serialNos.value.filter(({ serialNo }) => serialNo !== gone.serialNo)
  }

  /** What still stands in the box counts too. */
  function result(): SerialNosByLine | undefined {
    if (typed.value.trim() && !add(typed.value)) return undefined
    // Fewer numbers than pieces are accepted, even none. Only a surplus is refused.
    if (serialNos.value.length <= quantity) return new Map([[timeStamp, serialNos.value]])
    void showAlert('选择的序列号数量不符合要求')
    return undefined
  }

  return { line, serialNos, typed, addTyped, remove, scan, result }
}

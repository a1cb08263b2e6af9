/*
 * Holds the state behind the serial number window: the chosen warehouse, the input box and the
 * rule for a batch. Typed, scanned and generated numbers all pass through `add`, which checks them
 * against every warehouse's group and puts them into the chosen one. The groups belong to the
 * caller, who reads the result from them after the window closes.
 */
import { computed, reactive, ref } from 'vue'
import { scanCode, useScanner } from '@/foundation/services'
import { showPrompt, toastShow } from '@/foundation/platform'
import { useUnsavedGuard } from '@/foundation/widgets'
import {
  findSerialFault,
  generateSerialNos,
  parseSerialLines,
  type SerialEntry,
  type SerialGroup,
  type SerialRule,
  serialRuleFaults,
} from '../../rules/stock/serialNos'

const emptyRule = (): SerialRule => ({ prefix: '', startNumber: '', quantity: '' })

/** Changes the reactive `SNListArray` in place. */
export function useSerialNos(SNListArray: SerialGroup[]) {
  const storehouseId = ref(SNListArray[0]?.storehouseId ?? 0)
  const groupOf = (id: number) => SNListArray.find((group) => group.storehouseId === id)
  const serialNoArray = computed(() => groupOf(storehouseId.value)?.serialNo ?? [])
  const SNListInput = ref('')
  const rule = reactive(emptyRule())
  useUnsavedGuard(() => SNListInput.value.trim(), '输入框里的序列号还没有添加，确定离开吗？')

  // Takes all entries or none: one fault refuses the whole batch. Callers clear their input only
  // on true, so refused text can be corrected.
  function add(added: SerialEntry[]): boolean {
    const target = groupOf(storehouseId.value)
    const fault = target && findSerialFault(added, target, SNListArray)
    if (fault) toastShow(fault)
    else serialNoArray.value.push(...added)
    return !fault
  }

  function addSNList(): void {
    if (add(parseSerialLines(SNListInput.value))) SNListInput.value = ''
  }

  /** A refused code does not stay in the box, where it would block every later scan. */
  function addScanned(sn: string): void {
    // What is still in the box goes in together with the scanned code. If either is refused, the
    // typed lines stay and only the code is dropped.
    if (!add([...parseSerialLines(SNListInput.value), { sn, remark: '' }])) return
    SNListInput.value = ''
    toastShow(`已添加 ${sn}`, { duration: 'short' })
  }

  const { take } = useScanner(addScanned)

  async function scanCodeForSN(): Promise<void> {
    const code = await scanCode({ failure: '序列号扫码失败！' })
    // Hands the camera's code to the scanner's own path, so both kinds of scan end in
    // `addScanned`.
    if (code) take(code)
  }

  function deleteSNList(entry: SerialEntry): void {
    // The entry must be one from the list on show, as `indexOf` compares by identity. For a
    // stranger it gives -1, and `splice` would then remove the last entry.
    serialNoArray.value.splice(serialNoArray.value.indexOf(entry), 1)
  }

  async function editSNList(entry: SerialEntry): Promise<void> {
    const remark = await showPrompt(entry.sn, {
      defaultText: entry.remark,
      placeholder: '请输入备注',
      maxlength: 100,
      buttons: ['取消', '保存'],
    })
    // An empty text is kept and clears the remark; only null or undefined leaves the old one.
    entry.remark = remark ?? entry.remark
  }

  /** A field that is refused is emptied. */
  function passes(field: keyof SerialRule): boolean {
    const fault = serialRuleFaults[field](rule[field])
    if (!fault) return true
    toastShow(fault)
    rule[field] = ''
    return false
  }

  function batchGenerateSerialNo(): void {
    // Stops at the first refusal, so one toast is shown and one field emptied at a time.
    const isSound = passes('quantity') && passes('startNumber') && passes('prefix')
    // The rule is emptied only after its numbers were added. If one of them is already taken, it
    // stays for the user to adjust.
    if (isSound && add(generateSerialNos(rule))) Object.assign(rule, emptyRule())
  }

  const fillOf = (id: number) =>
    `${groupOf(id)?.serialNo.length}/${groupOf(id)?.storeNumber ?? '—'}`

  return {
    storehouseId,
    serialNoArray,
    SNListInput,
    rule,
    fillOf,
    addSNList,
    scanCodeForSN,
    deleteSNList,
    editSNList,
    batchGenerateSerialNo,
  }
}

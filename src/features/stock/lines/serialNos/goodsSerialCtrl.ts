import { computed, ref, shallowRef } from 'vue'
import { addTypedSerialNos, type SerialRow, typedSerialNo } from '@/domain/lines/rules/serialNos'
import type { LineSerialNo } from '@/domain/lines/rules/types'
import { uniqueArray } from '@/foundation/core/collections/collections'
import { showAlert, toastShow, useWindow } from '@/foundation/platform'
import { scanCode, useScanner } from '@/foundation/services'

export interface SerialList {
  here: readonly LineSerialNo[]
  /** What other warehouses hold cannot be added to this one. */
  elsewhere: readonly SerialRow[]
}

export interface GoodsSerialChoice {
  name: string
  storehouseName: string
  /** A count also adds and deletes; "enter" has no stock to choose from; "none" only shows. */
  mode: 'select' | 'deleteAndSelect' | 'enter' | 'none'
  /** Of all the SKU's lines, in main units. */
  quantity: number
  /** Ends "…不能超过": "盘点数量", "调拨数量", "商品的数量". */
  quantityName: string
  chosen: readonly LineSerialNo[]
  list: SerialList
}

export type GoodsSerialAnswer = Record<'chosen' | 'listed', LineSerialNo[]>

const plain = ({ serialNo, remark }: LineSerialNo): LineSerialNo => ({ serialNo, remark })

export function useGoodsSerialChoice(
  { mode, quantity, quantityName, list, ...choice }: GoodsSerialChoice,
  answer: (answer?: GoodsSerialAnswer) => void,
) {
  const { beforeDismiss } = useWindow()
  // What a draft holds stays listed when it is not in stock, so that it can be given up.
  const listed = shallowRef(uniqueArray([...list.here, ...choice.chosen], 'serialNo').map(plain))
  /** Those of other warehouses, which alone name theirs, are only shown. */
  const rows = computed(() =>
    uniqueArray<SerialRow>([...listed.value, ...list.elsewhere], 'serialNo'),
  )
  const marks = ref(new Set(choice.chosen.map(({ serialNo }) => serialNo)))
  const typed = ref('')
  const hasTooMany = computed(() => mode !== 'none' && marks.value.size > Math.max(quantity, 0))
  let isChanged = false
  /** What the box holds since she was told why it is not taken. */
  let refused = ''

  function toggle(serialNo: string) {
    isChanged = true
    if (!marks.value.delete(serialNo)) marks.value.add(serialNo)
    if (hasTooMany.value) toastShow(`选择的序列号数量不能超过${quantityName}`)
  }

  function remove(serialNo: string) {
    isChanged = true
    marks.value.delete(serialNo)
    listed.value = listed.value.filter((other) => other.serialNo !== serialNo)
  }

  /** Answers whether all of it was taken. */
  function add(text: string): boolean {
    const heldElsewhere = (row: string) =>
      list.elsewhere.find(({ serialNo }) => serialNo === typedSerialNo(row).serialNo)
    const rows = text.split('\n')
    const held = rows.map(heldElsewhere).find(Boolean)
    if (held) {
      void showAlert(`添加的序列号（${held.serialNo}）已存在于其他仓库（${held.storehouseName}）`)
    }
    const own = listed.value
    const room = quantity - marks.value.size
    const { serialNos, fault } = addTypedSerialNos(
      rows.filter((row) => !heldElsewhere(row)).join('\n'),
      { own, others: [], quantity: own.length + room, quantityName },
    )
    isChanged ||= serialNos.some((row, index) => row !== own[index])
    listed.value = serialNos
    for (const { serialNo } of serialNos.slice(own.length)) marks.value.add(serialNo)
    if (serialNos.length > own.length) typed.value = ''
    refused = typed.value
    if (fault) toastShow(fault)
    return !fault && !held
  }

  function addTyped() {
    if (typed.value) add(typed.value)
    else void showAlert('请在输入框填写序列号或者通过右上角按钮扫码添加序列号')
  }

  const { take } = useScanner((code) => {
    if (mode === 'none') return
    if (mode === 'enter') return void add(`${typed.value}\n${code}`)
    if (listed.value.some(({ serialNo }) => serialNo === code)) {
      toastShow(`${marks.value.has(code) ? '已取消选择序列号' : '已选择序列号'}${code}`)
      toggle(code)
    } else if (mode === 'deleteAndSelect') add(`${typed.value}\n${code}`)
    else toastShow(`找不到条码为${code}的序列号！`)
  })

  async function scan() {
    const code = await scanCode({ failure: '序列号扫码失败！' })
    if (code) take(code)
  }

  /**
   * However the window is left, its marks count, and what still stands in the box. The numbers of a
   * count are those of all who count, and may be more than hers: whoever has only looked at them must
   * not have to take them away.
   */
  function finish() {
    if (typed.value.trim() && typed.value !== refused && !add(typed.value.trim())) return false
    const chosen = listed.value.filter(({ serialNo }) => marks.value.has(serialNo))
    const hasOnlyLooked = mode === 'deleteAndSelect' && !isChanged
    if (hasTooMany.value && !hasOnlyLooked) void showAlert('选择的序列号数量不符合要求')
    else answer(isChanged ? { chosen, listed: listed.value } : undefined)
    return false
  }
  beforeDismiss(async () => finish())

  return { listed, rows, marks, typed, hasTooMany, toggle, remove, addTyped, scan, finish }
}

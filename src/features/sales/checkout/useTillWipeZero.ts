import { type Ref, ref, watch } from 'vue'
import { add } from '@/foundation/core/numbers/exact'
import { lbCurrency } from '@/foundation/core/numbers/money'
import { openKeyBoard } from '@/foundation/widgets'
import type { EditorWith } from '@/domain/documents/editor/editor'
import { checkWipeZeroValid } from '@/domain/documents/rules/wipeZero'
import { smallChangeOf, type WipedCoin } from '../rules/tillWays'

/** With "diy" the cashier types what is wiped, with "set" what is collected. */
export type WipeZeroType = '' | WipedCoin | 'diy' | 'set'

export function useTillWipeZero({ header, amounts }: EditorWith<'amounts'>, isOpen: Ref<boolean>) {
  const { beforeWipeZero, wipeZero } = amounts
  /** Missing while the cashier has not chosen: the company's automatic wipe-zero then holds. */
  const chosen = ref<WipeZeroType>()

  async function ask(type: 'diy' | 'set') {
    const before = beforeWipeZero.value
    const wiped = (typed: number) => (type === 'diy' ? typed : add(before, -typed))
    const typed = await openKeyBoard({
      title: type === 'diy' ? '抹零金额' : '抹零后金额',
      value: wiped(wipeZero.value),
      hint: `抹零前 ${lbCurrency(before)}`,
      rule: (amount) => checkWipeZeroValid(wiped(amount), before),
    })
    return typed === undefined ? undefined : wiped(typed)
  }

  const isTyped = (type?: WipeZeroType) => type === 'diy' || type === 'set'
  const wipedBy = (type: '' | WipedCoin) => (type ? smallChangeOf(beforeWipeZero.value, type) : 0)

  async function choose(type: WipeZeroType) {
    const wiped = isTyped(type) ? await ask(type) : wipedBy(type)
    if (wiped === undefined) return
    chosen.value = type
    header.wipeZero = { amount: wiped, by: 'user' }
  }

  // The small change of one basket is not that of another. Points or costs only move it.
  watch(beforeWipeZero, () => {
    const type = chosen.value
    if (!isOpen.value) header.wipeZero = undefined
    else if (type && !isTyped(type)) header.wipeZero = { amount: wipedBy(type), by: 'user' }
    if (!header.wipeZero) chosen.value = undefined
  })

  return { choose, marked: () => chosen.value ?? (wipeZero.value ? 'diy' : '') }
}

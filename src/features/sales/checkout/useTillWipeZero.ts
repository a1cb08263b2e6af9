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
  /** What she has typed. The company's automatic wipe-zero may not take its place. */
  let typedWipeZero = 0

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
    if (isTyped(type)) typedWipeZero = wiped
    chosen.value = type
    header.wipeZero = wiped
  }

  // The small change of one basket is not that of another. Points or costs only move it.
  watch(beforeWipeZero, (before) => {
    const type = chosen.value
    if (type === undefined) return
    const wiped = isTyped(type) ? typedWipeZero : wipedBy(type)
    const stays = isOpen.value && !checkWipeZeroValid(wiped, before)
    header.wipeZero = stays ? wiped : undefined
    if (!stays) chosen.value = undefined
  })

  return { choose, marked: () => chosen.value ?? (wipeZero.value ? 'diy' : '') }
}

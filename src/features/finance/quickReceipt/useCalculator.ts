/*
 * Keeps the expression typed for an amount and derives its total from it. A key that the
 * calculator rules answer with undefined leaves the expression as it was.
 */
import { computed, ref } from 'vue'
import { toastShow } from '@/foundation/platform'
import { showActions } from '@/foundation/widgets'
import { calcTotalAmount, pressKey } from '../rules/calculator'

export function useCalculator() {
  const expression = ref('')
  let isPressAdd = false

  function clear() {
    expression.value = ''
    isPressAdd = false
  }

  return {
    expression,
    total: computed(() => calcTotalAmount(expression.value)),
    clear,
    press(key: string) {
      // Stays true once a plus was pressed, even if that plus is deleted again, until clear resets
      // it.
      isPressAdd ||= key === '+'
      const next = pressKey(expression.value, key)
      if (next === undefined) toastShow('超过最大收款金额')
      else expression.value = next
    },
    deleteLast: () => (expression.value = expression.value.slice(0, -1)),
    /** A sum is more work to type again than one figure. */
    clearAction: () => (isPressAdd ? showActions([{ text: '全部清空', run: clear }]) : clear()),
  }
}

export type Calculator = ReturnType<typeof useCalculator>

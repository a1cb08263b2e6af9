import { computed, shallowRef, watch } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { showMenu } from '@/foundation/widgets'
import { setLocalSortInfo } from './preferences'
import { getSortArray, nextSort, ORDER_OF_ENTRY } from './rules/lineSort'

/** The order in which a screen lists the goods of a document, and the menu that chooses it. */
export function useLineSort({ isReturn = false } = {}) {
  const sort = shallowRef(ORDER_OF_ENTRY)
  const choices = getSortArray({ isReturn, showGoodsSn: AppContext.industryConfig.showGoodsSn })
  watch(sort, setLocalSortInfo, { flush: 'sync' })

  const sortText = computed(() => {
    const { property, groupSort } = sort.value
    const name = choices.find(({ val }) => val === property)?.text ?? ''
    return property === 'detail' ? name : `${name}${groupSort ? '↓' : '↑'}`
  })

  const chooseSort = (tap: Event | Element) =>
    showMenu(
      tap,
      choices.map(({ val, text }) => ({
        text,
        checked: val === sort.value.property,
        run: () => (sort.value = nextSort(sort.value, val)),
      })),
    )

  return { sort, sortText, chooseSort }
}

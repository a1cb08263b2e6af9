import { computed, shallowRef, watch } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { tip } from '@/foundation/core/remembered'
import { showChoice } from '@/foundation/platform'
import { openHelpDocument } from '@/foundation/services/links/links'
import { localSortInfo } from '@/foundation/services/rememberedStates'
import { showMenu } from '@/foundation/widgets'
import { getSortArray, nextSort, ORDER_OF_ENTRY } from './rules/lineSort'

const LEARN_MORE = 1

const isSortNew = tip('sortCode', { for: 'device', closed: '{"code":false}' })

async function introduceSortOnce() {
  if (!isSortNew.value) return
  isSortNew.value = false
  const buttons = ['了解更多', '确定']
  const choice = await showChoice('按照货号、名称排序商品，快速核对列表商品。', buttons, {
    title: '商品排序',
  })
  // The menu opens meanwhile, and is there when she comes back.
  if (choice === LEARN_MORE) void openHelpDocument('HELP_SORT_IN_BILL')
}

/**
 * The order in which a screen lists the goods of a document, and the menu that chooses it. With
 * `isIntroduced`, its first use on a device is explained.
 */
export function useLineSort({ isReturn = false, isIntroduced = false } = {}) {
  const sort = shallowRef(ORDER_OF_ENTRY)
  const choices = getSortArray({ isReturn, showGoodsSn: AppContext.industryConfig.showGoodsSn })
  const keep = () => (localSortInfo.value = { ...sort.value, sortIndex: sort.value.property })
  watch(sort, keep, { flush: 'sync' })

  const sortText = computed(() => {
    const { property, groupSort } = sort.value
    const name = choices.find(({ val }) => val === property)?.text ?? ''
    return property === 'detail' ? name : `${name}${groupSort ? '↓' : '↑'}`
  })

  async function chooseSort({ currentTarget }: Event) {
    if (isIntroduced) await introduceSortOnce()
    if (!(currentTarget instanceof Element)) return
    await showMenu(
      currentTarget,
      choices.map(({ val, text }) => ({
        text,
        checked: val === sort.value.property,
        run: () => (sort.value = nextSort(sort.value, val)),
      })),
    )
  }

  return { sort, sortText, chooseSort }
}

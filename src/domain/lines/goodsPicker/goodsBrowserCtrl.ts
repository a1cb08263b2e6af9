/*
 * Runs the controls around the picker's lists: search range, camera search, settings menu and the
 * making of missing goods. It holds no rows itself; it changes the shared choices, from which the
 * lists build their queries. What the target offers decides the path of a scanned code and of new
 * goods. Goods made in the editor are kept until the screen returns, and only then shown and
 * handed to the target.
 */
import { computed, ref, watch } from 'vue'
import { scanCode } from '@/foundation/services'
import { getCategoryList } from '@/domain/goods/api/dictionaries'
import type { NewGoods } from '@/domain/goods/additions'
import { go, nextPaint, reportFailure, useLoad, useScreen } from '@/foundation/platform'
import { showMenu } from '@/foundation/widgets'
import { SALE_SHOW_STORE_TYPE } from '../preferences'
import {
  editGoodSearchRange,
  getGoodSearchRangeList,
  getUserGoodSearchRangeList,
} from '../search/searchRange'
import type { PickerChoices } from './listChoices'
import type { PickTarget } from './pickTarget'

export function useGoodsBrowser(target: PickTarget, choices: PickerChoices) {
  const screen = useScreen()
  // Without these texts there is no party whose earlier goods can be listed, so neither mode may
  // stay on that shelf.
  if (!target.boughtTexts) choices.leaveBoughtLists()

  const categories = useLoad(getCategoryList)
  const searchRange = ref(getUserGoodSearchRangeList())
  /** The mode whose rows are drawn. They follow a tap once the tapped mode is marked. */
  const drawnModel = ref(choices.selectGoodModel.value)
  watch(choices.selectGoodModel, async () => {
    await nextPaint()
    // Read after the wait, so that two quick taps both end at the latest mode.
    drawnModel.value = choices.selectGoodModel.value
  })
  screen.onStale('goodsCategories', categories.reload)

  const placeholder = computed(() =>
    getGoodSearchRangeList()
      .filter(({ key }) => searchRange.value.includes(key))
      .slice(0, 3)
      .map(({ label }) => label)
      .join('/'),
  )

  async function searchByCamera() {
    const code = await scanCode()
    // A target that takes codes gets the code at once, and both modes show its goods. Otherwise
    // the code is only searched for, unless takesMore refuses.
    if (code && target.takeCode) {
      choices.showOnly(code)
      target.takeCode(code)
    } else if (code && (target.takesMore?.() ?? true)) choices.searchCode(code)
  }

  async function editSearchRange() {
    // No answer leaves the range as it was.
    searchRange.value = (await editGoodSearchRange()) ?? searchRange.value
  }

  function showSettings(tap: Event) {
    const { showStore, selectSaleShowStoreType } = choices.current.value
    return showMenu(tap, [
      ...Object.values(SALE_SHOW_STORE_TYPE).map((type) => ({
        text: `显示${type}`,
        checked: type === showStore.value,
        run: () => selectSaleShowStoreType(type),
      })),
      { text: '搜索范围', run: editSearchRange },
    ])
  }

  let made: NewGoods | undefined
  screen.onReturn(() => {
    if (!made) return
    const { name, goodsSn, skuEnable } = made
    // She may have named them otherwise than she had searched for them.
    const isFound = name.includes(choices.current.value.keyword.value.trim())
    if (!isFound) choices.showOnly(skuEnable ? name : goodsSn)
    target.takeNew?.(made).catch(reportFailure)
    // Cleared so that the next return does not hand over the same goods again.
    made = undefined
  })

  /** They start with what was searched for. The list loads again when she comes back with them. */
  function addMissingGoods() {
    const keyword = choices.current.value.keyword.value.trim()
    // A keyword equal to the last code becomes the barcode; typed words become the name.
    const named = choices.isCode(keyword) ? { barcode: keyword } : { goodName: keyword }
    const good = keyword ? named : undefined
    if (target.createGoods) return target.createGoods(good)
    return go('eventmenu.goodEdit', { good, onSaved: (goods) => (made = goods) })
  }

  return {
    categories,
    searchRange,
    drawnModel,
    placeholder,
    searchByCamera,
    showSettings,
    addMissingGoods,
  }
}

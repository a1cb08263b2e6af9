/*
 * Handles the less common fields of the goods form and writes their values straight into the
 * editor's draft. Choices go through a list, and dismissing it leaves the draft as it was. A new
 * home-textile type may first need the back end's consent. On return to the screen the attributes
 * are loaded again, and choices no longer on offer are emptied.
 */
import { setting } from '@/domain/company/settings'
import { defineWindow, toastShow, useScreen, withSpinner } from '@/foundation/platform'
import { chooseOption } from '@/foundation/widgets'
import { getCustomAttributes, mayChangeHomeTextileType } from '../api/goods'
import { weighSkus } from '../rules/draft/goodsDraft'
import { isSet } from '../rules/unitPrices'
import type { CustomAttribute } from '../types'
import { wasSkuSysAttrEnable } from './devicePreferences'
import type { GoodsEditor } from './editor'

/**
 * The `type` of an attribute whose value has to be one of its options.
 */
export const SINGLE_CHOICE = 2

const HOME_TEXTILE_TYPES = [
  { value: 1, text: '成品' },
  { value: 2, text: '定高布料' },
  { value: 3, text: '定宽布料' },
  { value: 4, text: '辅料' },
]

const editWeights = defineWindow(() => import('./skus/SkuWeightsWindow.vue'))

/** Weight, home-textile type and the company's own attributes. */
export function useMoreFields(editor: GoodsEditor) {
  function isOpenSkuSysAttrChange(isOn = false): void {
    const { draft } = editor
    draft.skuSysAttrEnable = isOn
    // The choice is also noted outside the draft, apart from this goods item.
    wasSkuSysAttrEnable.value = isOn
    if (isOn) weighSkus(draft)
  }

  function weightSummary(): string {
    // With three SKUs of which one has no weight this gives 1个未设置. With no SKU selected nothing is
    // lacking, so it reads 已全部设置.
    const lacking = editor.draft.selectedSpecList.filter((sku) => !isSet(sku.weight)).length
    return lacking ? `${lacking}个未设置` : '已全部设置'
  }

  async function homeTextileTypeChange(): Promise<void> {
    const { draft, stored } = editor
    const selected = draft.goodsExtra.homeTextileType
    const chosen = await chooseOption('家纺品类型', HOME_TEXTILE_TYPES, selected)
    if (!chosen) return
    // The back end is asked only when stored goods would get a type other than the saved one. If 1
    // is saved and the draft has 2, going back to 1 asks nothing; new goods have no `spuId` and
    // are never asked about.
    const spuId = chosen.value !== stored?.goodsExtra.homeTextileType && stored?.spuId
    if (spuId && !(await withSpinner(mayChangeHomeTextileType(spuId)))) {
      return toastShow('该商品已产生业务数据,不允许修改家纺品类型')
    }
    draft.goodsExtra.homeTextileType = chosen.value
  }

  async function chooseAttributeOption({ name, columnName, options }: CustomAttribute) {
    const { attributes } = editor.draft
    const offered = options.map(({ value }) => ({ value, text: value }))
    const chosen = await chooseOption(name, offered, attributes[columnName])
    if (chosen) attributes[columnName] = chosen.value
  }

  /** The attributes may have been changed on a screen that covered this one. */
  useScreen().onReturn(async () => {
    // The new list has to be in place first, as the values are checked against its options.
    // Attributes of other types keep what they hold, and so do values whose attribute is gone from
    // the list.
    editor.attrList = await getCustomAttributes()
    const { attributes } = editor.draft
    for (const { type, columnName, options } of editor.attrList) {
      const isOffered = options.some((option) => option.value === attributes[columnName])
      if (type === SINGLE_CHOICE && attributes[columnName] && !isOffered)
        attributes[columnName] = ''
    }
  })

  return {
    isOpenSkuSysAttrChange,
    weightSummary,
    openWeights: () => editWeights({ editor }),
    sellsHomeTextiles: setting('freestyleCustomizedOrdering'),
    // Undefined while no type is set, or when the value is not among the four.
    homeTextileTypeName: () =>
      HOME_TEXTILE_TYPES.find(({ value }) => value === editor.draft.goodsExtra.homeTextileType)
        ?.text,
    homeTextileTypeChange,
    chooseAttributeOption,
  }
}

import { computed } from 'vue'
import { deepCopy } from '@/foundation/core/collections/records'
import { pickSpecs } from '../../pickers/specs'
import { reportFailure, withSpinner } from '@/foundation/platform'
import { useSummary } from '@/foundation/services'
import { unrelatedMedia } from '../../rules/draft/draftOfStored'
import { barCodesOf } from '../../rules/draft/goodsCodes'
import { type GoodsDraft, weighSkus } from '../../rules/draft/goodsDraft'
import {
  asEntered,
  orderSpecs,
  rebuildSkus,
  recallStored,
  renameSpec,
  renameValue,
  takeOverSource,
  withoutValues,
} from '../../rules/draft/skuMatrix'
import { MAIN_UNIT } from '../../rules/unitChain'
import { fillBlankPrices, valuesOf } from '../../rules/unitPrices'
import type { ChosenSpec, Spec } from '../../types'
import { generateBarCodes, generateSkuNumbers, generateSpuBarCode } from '../codes/generateCodes'
import type { GoodsEditor } from '../editor'

/** The prices, weight and pictures that were entered before the specs are not lost with them. */
function turnIntoSkus(draft: GoodsDraft): void {
  draft.multSpecIsOpen = true
  if (draft.imgSpList.length === 0) draft.imgSpList = unrelatedMedia(draft.single.imgList)
  if (draft.skuSysAttrEnable) weighSkus(draft)
  if (!draft.isOpenSingle) return
  for (const sku of draft.selectedSpecList)
    sku.units = fillBlankPrices(sku.units, draft.single.units)
}

export function useSkus(editor: GoodsEditor) {
  /** What the dictionary renames is no change of the user's, so the stored copy follows too. */
  const held = () => (editor.stored ? [editor.draft, editor.stored] : [editor.draft])

  /** The back end raises the version of every SKU that uses a renamed spec. */
  function followRename({ id, name }: Pick<Spec, 'id' | 'name'>): void {
    const { draft, stored } = editor
    for (const goods of held()) renameSpec(goods, { id, name })
    if (!stored?.defaultSpecList.some(({ propertyId }) => propertyId === id)) return
    for (const sku of [...draft.selectedSpecList, ...stored.selectedSpecList]) {
      if (sku.optimisticLockVersion === undefined || sku.isSpuSkuRelation) continue
      sku.optimisticLockVersion++
    }
  }

  function isAnyRemoved(chosen: ChosenSpec[]): boolean {
    const chosenIds = chosen.map(({ propertyId }) => propertyId)
    return editor.draft.defaultSpecList.some(({ propertyId }) => !chosenIds.includes(propertyId))
  }

  function setSpecs(chosen: ChosenSpec[], isSpecRemoved = isAnyRemoved(chosen)): void {
    const { draft } = editor
    const stored = deepCopy(editor.stored?.selectedSpecList ?? [])
    const previous = recallStored(chosen, draft.selectedSpecList, stored)
    const skus = rebuildSkus(chosen, previous, isSpecRemoved)
    draft.defaultSpecList = orderSpecs(chosen)
    const sources = stored.map((sku) => asEntered(sku, draft.selectedSpecList))
    draft.selectedSpecList = [draft.single, ...sources].reduce(takeOverSource, skus)
  }

  /** The dictionary has lost these values, whether or not the spec window is confirmed. */
  function dropValues(valueIds: number[]): void {
    const { defaultSpecList } = editor.draft
    // What was entered passes to the SKUs that are left, even where a spec has lost all its values.
    if (defaultSpecList.length > 0) setSpecs(withoutValues(defaultSpecList, valueIds), false)
  }

  async function generateCodes(): Promise<void> {
    const { draft } = editor
    await generateBarCodes(draft)
    await generateSkuNumbers(draft)
    if (draft.spuBarCode || editor.stored?.multSpecIsOpen) return
    // A code that no SKU took over was scanned or typed for the goods as a whole.
    const { barCode } = valuesOf(draft.single.units, MAIN_UNIT)
    const isFree = barCode && !barCodesOf(draft.selectedSpecList, draft.unitList).includes(barCode)
    if (isFree) draft.spuBarCode = barCode
    else await generateSpuBarCode(draft)
  }

  async function openGoodsSpec(): Promise<void> {
    const chosen = await pickSpecs({
      chosen: editor.draft.defaultSpecList,
      spuId: editor.stored?.multSpecIsOpen ? editor.stored.spuId : undefined,
      isCopyAdd: editor.isCopyAdd,
      onSpecRenamed: followRename,
      onValueRenamed: (value) => held().forEach((goods) => renameValue(goods, value)),
      onValuesDeleted: dropValues,
    })
    if (!chosen) return
    setSpecs(chosen)
    if (!editor.draft.multSpecIsOpen) turnIntoSkus(editor.draft)
    await withSpinner(generateCodes()).catch(reportFailure)
  }

  /** The switch goes on only once there are SKUs. What was entered for them outlives going off. */
  async function switchSpecs(isOn = false): Promise<void> {
    if (isOn) return openGoodsSpec()
    editor.draft.multSpecIsOpen = false
  }

  const setInfo = useSummary(() => {
    const { selectedSpecList: skus, unitList } = editor.draft
    const barCodes = barCodesOf(skus, unitList)
    const barCodeNum = barCodes.filter(Boolean).length
    return {
      barCodeNum,
      isAllSetBarCode: barCodeNum === barCodes.length,
      isOnSaleNum: skus.filter((sku) => sku.isOnSale !== 0).length,
      goodSnNum: skus.filter((sku) => !sku.goodsSn.trim()).length,
    }
  })

  const specSummary = computed(() =>
    editor.draft.defaultSpecList
      .map((spec) => `${spec.propertyName}：${spec.values.map(({ name }) => name).join('、')}`)
      .join('；'),
  )

  return { openGoodsSpec, switchSpecs, specSummary, setInfo }
}

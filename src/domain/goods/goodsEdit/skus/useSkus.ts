import { computed } from 'vue'
import { deepCopy } from '@/foundation/core/collections/records'
import { pickSpecs } from '../../pickers/specs'
import { reportFailure, withSpinner } from '@/foundation/platform'
import { useSummary } from '@/foundation/services'
import { unrelatedMedia } from '../../rules/draft/draftOfStored'
import { barCodesOf } from '../../rules/draft/goodsCodes'
import { type GoodsDraft, weighSkus } from '../../rules/draft/goodsDraft'
import { orderSpecs, rebuildSkus, recallStored, takeOverSource } from '../../rules/draft/skuMatrix'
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
  /** The back end raises the version of every SKU that uses a renamed spec. */
  function followRename({ id, name }: Pick<Spec, 'id' | 'name'>): void {
    const { draft, stored } = editor
    for (const spec of draft.defaultSpecList) if (spec.propertyId === id) spec.propertyName = name
    for (const value of draft.selectedSpecList.flatMap((sku) => sku.specValues)) {
      if (value.pid === id) value.pname = name
    }
    if (!stored?.defaultSpecList.some(({ propertyId }) => propertyId === id)) return
    for (const sku of [...draft.selectedSpecList, ...stored.selectedSpecList]) {
      if (sku.optimisticLockVersion === undefined || sku.isSpuSkuRelation) continue
      sku.optimisticLockVersion++
    }
  }

  function setSpecs(chosen: ChosenSpec[]): void {
    const { draft } = editor
    const isSpecRemoved = draft.defaultSpecList.some((before) =>
      chosen.every((spec) => spec.propertyId !== before.propertyId),
    )
    const stored = deepCopy(editor.stored?.selectedSpecList ?? [])
    const previous = recallStored(chosen, draft.selectedSpecList, stored)
    const skus = rebuildSkus(chosen, previous, isSpecRemoved)
    draft.defaultSpecList = orderSpecs(chosen)
    draft.selectedSpecList = takeOverSource(skus, draft.single)
  }

  /** The dictionary has lost these values, whether or not the spec window is confirmed. */
  function dropValues(valueIds: number[]): void {
    if (editor.draft.defaultSpecList.length === 0) return
    const isLeft = ({ id }: { id: number }) => !valueIds.includes(id)
    setSpecs(
      editor.draft.defaultSpecList.map((spec) => ({ ...spec, values: spec.values.filter(isLeft) })),
    )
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

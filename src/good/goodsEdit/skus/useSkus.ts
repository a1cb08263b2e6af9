/*
 * Lets the goods editor choose specs and keeps the draft's spec list and SKU list in step.
 * Confirmed choices and deleted values both pass through one function that rebuilds the two lists
 * together, and codes are generated only after a confirmed choice. The spec window also calls back
 * while it is open, so renames and deletions reach the draft even if the window is then cancelled.
 * The counts and the summary text are derived from the draft.
 */
import { computed } from 'vue'
import { pickSpecs } from '@/multSpec/pickers'
import { reportFailure, withSpinner } from '@/platform'
import { getNextBarcode } from '../../codesApi'
import { barCodesOf } from '../../rules/goodsCodes'
import { orderSpecs, rebuildSkus, takeOverSource } from '../../rules/skuMatrix'
import type { ChosenSpec, Spec } from '../../types'
import { generateBarCodes, generateSkuNumbers } from '../codes/generateCodes'
import type { GoodsEditor } from '../editor'

export function useSkus(editor: GoodsEditor) {
  /** The back end raises the version of every SKU that uses a renamed spec. */
  function followRename({ id, name }: Pick<Spec, 'id' | 'name'>): void {
    const { draft, stored } = editor
    for (const spec of draft.specList) if (spec.propertyId === id) spec.propertyName = name
    // When the stored item does not use the spec, the rename has not touched its SKUs, so their
    // versions stay.
    if (!stored?.specList.some(({ propertyId }) => propertyId === id)) return
    // Draft and stored SKUs are both raised, say from 3 to 4, to stay level with the back end. An
    // object shared by the two lists would be raised twice.
    for (const sku of [...draft.selectedSpecList, ...stored.selectedSpecList]) {
      if (sku.optimisticLockVersion === undefined || sku.isSpuSkuRelation) continue
      sku.optimisticLockVersion++
    }
  }

  function setSpecs(chosen: ChosenSpec[]): void {
    const { draft } = editor
    // Specs are compared by id, so a rename or a lost value is no removal. Going from specs 1 and
    // 2 to 1 alone gives true, adding a spec 3 gives false.
    const isSpecRemoved = draft.specList.some((before) =>
      chosen.every((spec) => spec.propertyId !== before.propertyId),
    )
    // This needs the old SKUs, and the check above the old specs, so both run before the draft is
    // overwritten.
    const skus = rebuildSkus(chosen, draft.selectedSpecList, isSpecRemoved)
    draft.specList = orderSpecs(chosen)
    draft.selectedSpecList = takeOverSource(skus, draft.single)
  }

  /** The dictionary has lost these values, whether or not the spec window is confirmed. */
  function dropValues(valueIds: number[]): void {
    if (editor.draft.specList.length === 0) return
    const isLeft = ({ id }: { id: number }) => !valueIds.includes(id)
    // A spec that loses its last value stays in the list with no values, so this path never counts
    // as a removed spec.
    setSpecs(editor.draft.specList.map((spec) => ({ ...spec, values: spec.values.filter(isLeft) })))
  }

  async function generateCodes(): Promise<void> {
    const { draft } = editor
    await generateBarCodes(draft)
    await generateSkuNumbers(draft)
    // The item's own barcode is fetched only where it is still blank and the stored item was not
    // already one with specs.
    if (draft.spuBarCode || editor.stored?.multSpecIsOpen) return
    draft.spuBarCode = (await getNextBarcode('spu')) ?? ''
  }

  async function openGoodsSpec(): Promise<void> {
    const chosen = await pickSpecs({
      chosen: editor.draft.specList,
      spuId: editor.stored?.multSpecIsOpen ? editor.stored.spuId : undefined,
      isCopyAdd: editor.isCopyAdd,
      onSpecRenamed: followRename,
      onValuesDeleted: dropValues,
    })
    if (!chosen) return
    editor.draft.multSpecIsOpen = true
    setSpecs(chosen)
    // A failure here is reported and goes no further: the chosen specs and rebuilt SKUs stay in
    // the draft.
    await withSpinner(generateCodes()).catch(reportFailure)
  }

  /** The switch goes on only once there are SKUs. What was entered for them outlives going off. */
  async function switchSpecs(isOn = false): Promise<void> {
    if (isOn) return openGoodsSpec()
    editor.draft.multSpecIsOpen = false
  }

  // With three barcodes of which one is blank, barCodeNum is 2 and isAllSetBarCode false; with
  // none to fill it is true. goodSnNum counts the SKUs whose number is still blank.
  const setInfo = computed(() => {
    const { selectedSpecList: skus, unitList } = editor.draft
    const barCodes = barCodesOf(skus, unitList)
    const barCodeNum = barCodes.filter(Boolean).length
    return {
      barCodeNum,
      isAllSetBarCode: barCodeNum === barCodes.length,
      isOnSaleNum: skus.filter((sku) => sku.isOnSale).length,
      goodSnNum: skus.filter((sku) => !sku.goodsSn.trim()).length,
    }
  })

  const specSummary = computed(() =>
    editor.draft.specList
      .map((spec) => `${spec.propertyName}：${spec.values.map(({ name }) => name).join('、')}`)
      .join('；'),
  )

  return { openGoodsSpec, switchSpecs, specSummary, setInfo }
}

/*
 * Connects the goods form with the ways to change its units: the window for several units, the
 * dictionary for a single one, and the switch between the two. All of them end in `setUnits`,
 * which carries the values of every SKU over to the new rows before the draft takes them. The
 * guards are asked before that, so a refused change leaves the prices alone or puts the former
 * rows back.
 */
import { computed } from 'vue'
import { unlessFailed } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { defineWindow, showConfirm, toastShow, withSpinner } from '@/foundation/platform'
import { MAIN_UNIT, type UnitRow } from '../../rules/unitChain'
import { keepUnits, priceByRates } from '../../rules/unitPrices'
import { generateBarCodes } from '../codes/generateCodes'
import type { GoodsEditor } from '../editor'
import { chooseDictionaryUnit } from './chooseDictionaryUnit'
import { checkGoodsTip, getGoodsUnitIsCanEdit, mayChangeMainUnit } from './unitGuards'

const openUnitWindow = defineWindow(() => import('./UnitWindow.vue'))

export function useUnits(editor: GoodsEditor) {
  const isMultiUnitOpen = computed(() => editor.draft.unitList.length > 1)

  // `priceByRates` needs the old rows beside the new ones, so `draft.unitList` may be replaced
  // only after the loop.
  function setUnits(rows: UnitRow[]): void {
    const { draft } = editor
    for (const sku of [draft.single, ...draft.selectedSpecList]) {
      // Only an explicit false keeps the prices as they are; an undefined setting still prices by
      // the rates.
      sku.units =
        editor.isAutoGetPrice === false
          ? keepUnits(sku.units, rows)
          : priceByRates(sku.units, draft.unitList, rows, ServerConfig.pricePrecision)
    }
    draft.unitList = rows
  }

  async function editUnits(): Promise<void> {
    const { unitList } = editor.draft
    // If this lookup fails, the window still opens, with the rows as the draft has them.
    const asked = await unlessFailed(getGoodsUnitIsCanEdit(unitList))
    const rows = await openUnitWindow({ editor, opened: asked ?? unitList })
    if (!rows) return
    setUnits(rows)
    const warning = '单位一旦产生业务，其名称、换算关系将无法更改，请谨慎设置！'
    toastShow(warning, { duration: 'short', position: 'center' })
    // This has to follow `setUnits`, since the codes are made from the draft with its new units.
    await withSpinner(generateBarCodes(editor.draft))
  }

  async function chooseSingleUnit(): Promise<void> {
    if (!(await mayChangeMainUnit(editor))) return
    const { before, after } = await chooseDictionaryUnit(editor.draft.unitList, MAIN_UNIT)
    setUnits((await checkGoodsTip(before, after)) ? after : before)
  }

  async function keepOnlyMainUnit(): Promise<void> {
    const rows = await getGoodsUnitIsCanEdit(editor.draft.unitList)
    // One locked unit is enough to keep them all.
    const locked = rows.find((row) => !row.canBeEdit)
    if (locked) return toastShow(`该单位（${locked.unitName}）已经发生业务数据，不能删除！`)
    const question = '关闭后只保留主单位，辅单位的价格和条码会一起删除。'
    if (await showConfirm(question, { buttons: ['取消', '关闭'] })) setUnits(rows.slice(0, 1))
  }

  // A call without an argument counts as switching off.
  async function modifyMultiUnit(isOn = false): Promise<void> {
    if (!isOn) return keepOnlyMainUnit()
    if (editor.draft.good.serialnoEnable) return toastShow('序列号和主辅单位不能同时开启')
    await editUnits()
  }

  const openUnits = () => (isMultiUnitOpen.value ? editUnits() : chooseSingleUnit())

  return { isMultiUnitOpen, modifyMultiUnit, openUnits }
}

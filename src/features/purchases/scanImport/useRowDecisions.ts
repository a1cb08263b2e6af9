/*
 * Carries out what the user decides about single rows: how one is imported, its codes and its
 * prices. All of it changes the shared reactive rows in place, so the totals and the later import
 * see it without further calls. A change of kind leads to linking with company goods, to new goods
 * or to leaving the row out, and new goods have their codes looked up again afterwards.
 */
import { selectGoodsByGoodsSns } from '@/domain/goods/api/codes'
import { pickOneGoods } from '@/domain/goods/pickers/goods'
import { defineWindow, nextPaint, showAlert, showConfirm, withSpinner } from '@/foundation/platform'
import { showActions } from '@/foundation/widgets'
import type { CompanyGoods } from '../importTypes'
import {
  add,
  asCompanyGoods,
  asNewGoods,
  association,
  barCodesText,
  enable,
  type ImportRow,
  isEdited,
  isNew,
  KINDS_OF_GROUP,
  not,
  renumber,
} from '../rules/importRows'
import { isAssociationSourceGoods, selectGoodsByBarcodes } from './api'
import type { Intake } from './intakeCtrl'

const openCodes = defineWindow(() => import('./CodesWindow.vue'))
const openPrices = defineWindow(() => import('./PricesWindow.vue'))

/** What the user can decide about one row. */
export function useRowDecisions(rows: ImportRow[], { order, isMatchGoodsSn }: Intake) {
  async function lookUpCodes(row: ImportRow) {
    // What was chosen shows first.
    await nextPaint()
    if (isMatchGoodsSn) return renumber([row], [row.relationGoodsSn], selectGoodsByGoodsSns)
    const barCodes = row.goodsSkus.flatMap((sku) => sku.barCode || [])
    const found = await selectGoodsByBarcodes(barCodes)
    for (const sku of row.goodsSkus) {
      // Skus without a match are set to undefined, which clears an earlier hit once the barcode
      // has been changed to a free one.
      sku.skuBarCodeRepeatSku = found.find(({ barCode }) => barCode === sku.barCode)
    }
  }

  /** Looks at a new goods item's number and barcodes again. */
  async function importGoodsSnChange(row: ImportRow) {
    if (isNew(row)) await withSpinner(lookUpCodes(row))
  }

  async function link(row: ImportRow, goods: CompanyGoods, importType: number) {
    // Read before the assignment below, which can overwrite the edited prices that it looks for.
    const wasEdited = row.goodsSkus.some(isEdited)
    // The chosen type comes last, so it wins over one that asCompanyGoods may bring.
    Object.assign(row, asCompanyGoods(row, goods, isMatchGoodsSn), { importType })
    if (wasEdited) await showAlert('导入方式发生变动，商品价格已刷新。')
  }

  // Nothing in the row changes until every question is answered with yes. Cancelling the picker,
  // the overwriting or the unit leaves the row with its former kind.
  async function associate(row: ImportRow) {
    const goods = await pickOneGoods({ title: '关联系统商品', takesOnlyHit: false })
    if (!goods) return
    const isTaken = await withSpinner(isAssociationSourceGoods(order.supplierCid, goods.goodsSn))
    const buttons = ['取消', '确认覆盖'] as const
    if (isTaken && !(await showConfirm('该商品已被其他上游商品关联，是否覆盖？', { buttons })))
      return
    const unit = row.goodsSkus[0]?.mainUnitName
    const question = `供应商的单位是“${unit}”，该商品的单位是“${goods.unit}”。按 1${unit}=1${goods.unit} 导入吗？`
    // Asked only if both units are known and differ: “箱” against “个” asks whether 1箱=1个, while an
    // empty unit on either side passes without a question.
    if (unit && goods.unit && unit !== goods.unit && !(await showConfirm(question))) return
    await link(row, goods, association.val)
  }

  async function updateImportGoodsType(row: ImportRow, importType: number) {
    const { companyGoods } = row.upstream
    // If the upstream row has no company goods, this choice falls through to associate, where the
    // user picks them.
    if (importType === enable.val && companyGoods) return link(row, companyGoods, importType)
    if (importType === add.val) {
      // A linked row is rebuilt from the upstream data, which drops the link. A row that was not
      // linked keeps its edits and changes only its type.
      Object.assign(row, row.related ? asNewGoods(row.upstream, isMatchGoodsSn) : { importType })
      return importGoodsSnChange(row)
    }
    // Linked goods that were left out come in again as they are.
    const comesBack = row.group === 'relatedGoods' && row.importType === not.val
    // A row of relatedGoods going from left out to linked skips the picker and just gets its type
    // back. Leaving a row out also ends at the line below.
    if (importType !== not.val && !comesBack) return associate(row)
    row.importType = importType
  }

  const chooseKind = (row: ImportRow) =>
    showActions(
      KINDS_OF_GROUP[row.group].map(({ val, text }) => ({
        text,
        checked: val === row.importType,
        run: () => updateImportGoodsType(row, val),
      })),
    )

  async function editCodes(row: ImportRow) {
    const goodsSn = isMatchGoodsSn && isNew(row) ? row.relationGoodsSn : undefined
    const edited = await openCodes({ row, goodsSn })
    if (!edited) return
    // The same goods can stand in several rows of a group, so an edited barcode goes to every sku
    // with the same goodsSn and unitId, not just to the row that was opened.
    for (const other of rows.filter(({ group }) => group === row.group)) {
      for (const sku of other.goodsSkus) {
        const twin = edited.skus.find(
          (one) => one.goodsSn === sku.goodsSn && one.unitId === sku.unitId,
        )
        if (twin) sku.barCode = twin.barCode
      }
      // When matching by barcode, the number of an unlinked row is made from its barcodes, so this
      // must follow the loop that updates them.
      if (!isMatchGoodsSn && !other.related) other.relationGoodsSn = barCodesText(other.goodsSkus)
    }
    // A typed number belongs to the opened row alone, and is set before the lookup that checks it.
    if (edited.goodsSn) row.relationGoodsSn = edited.goodsSn
    await importGoodsSnChange(row)
  }

  async function editPrices(row: ImportRow) {
    row.goodsSkus = (await openPrices({ row })) ?? row.goodsSkus
  }

  return { chooseKind, editCodes, editPrices }
}

import { computed, ref } from 'vue'
import { createLateCodes } from '@/domain/documents/editor/lateCodes'
import { pickOneGoods } from '@/domain/goods/pickers/goods'
import { offerGoodsById } from '@/domain/lines/goodsDetails'
import type { SoughtGoods } from '@/domain/lines/goodsPicker/pickTarget'
import { askFor, type LineDocument } from '@/domain/lines/lineDocument'
import { sortGoods } from '@/domain/lines/rules/lineSort'
import type { GoodsEntry, GoodsUnitRow } from '@/domain/lines/rules/types'
import { lookUpBarcode } from '@/domain/lines/scan/lookUpCode'
import { lostCode, reportAdded, reportNotAdded } from '@/domain/lines/scan/notices'
import { useLineSort } from '@/domain/lines/useLineSort'
import { getUserAccResource } from '@/foundation/core/appContext'
import { withoutPayCodes } from '@/foundation/core/codes/barcodes'
import { isRequestFailure } from '@/foundation/core/http'
import { go, useScreen } from '@/foundation/platform'
import { isShowScannerMode } from '@/foundation/plugins/deviceFacts'
import { useScanner } from '@/foundation/services'
import { addQuantity } from './quantityEntry'
import { stockPickerOf } from './stockPicker'
import { storeQuantities } from './storeQuantities'
import type { StockDocument } from './types'

/** The ways in which goods enter a line store: the picker, a code, and the goods editor. */
export function useStockInput(order: LineDocument, quantities: Omit<StockDocument, 'takeCode'>) {
  const { store } = order
  const screen = useScreen()
  const lateCodes = createLateCodes()

  /** A document that keeps only main units takes a box as its pieces. */
  function addOne(unit: GoodsUnitRow | undefined) {
    if (!unit) return
    const unitsNow = () => quantities.goodsOf(unit.goodsSn)?.unitList ?? []
    const ownNow = () => unitsNow().find(({ unitId }) => unitId === unit.unitId)
    const own = ownNow()
    const { unitId } = own ?? unitsNow()[0] ?? unit
    if (!addQuantity(quantities, unit.goodsSn, unitId, own ? 1 : unit.rate)) return
    // Goods that take the place of others may start at more than one.
    const isNew = own && own.quantity === undefined
    reportAdded({ ...unit, quantity: (isNew && ownNow()?.quantity) || 1 })
  }

  const mainUnitOf = async (goodsId: number) =>
    (await offerGoodsById({ store, context: order.context() }, [goodsId])).find((row) => row.main)

  async function addByCode(code: string) {
    if (lateCodes.holdBack(code)) return
    const { type, units, rows } = await askFor(order, (asker) => lookUpBarcode(code, asker))
    if (units.length === 0 || type === 'scale') {
      return reportNotAdded(`找不到条码为 ${withoutPayCodes(code)} 的商品`)
    }
    store.renewGoods(rows)
    if (units.every(({ goodsSn }) => goodsSn === units[0]?.goodsSn)) return addOne(units[0])
    const chosen = await pickOneGoods({ keyword: code })
    if (!chosen) return
    addOne(units.find(({ goodsSn }) => goodsSn === chosen.goodsSn) ?? (await mainUnitOf(chosen.id)))
  }

  const takeCode = (code: string) =>
    addByCode(code).catch((error: unknown) => {
      if (!isRequestFailure(error)) throw error
      return reportNotAdded(...lostCode(code, error))
    })

  /** Goods with specs have no one SKU to add: the picker lists them. */
  const createGoods = (good?: SoughtGoods) =>
    new Promise<string | undefined>((answer, fail) => {
      const opening = go('eventmenu.goodEdit', {
        good,
        async onSaved({ id, goodsSn, skuEnable }) {
          if (!skuEnable) addOne(await mainUnitOf(id))
          answer(skuEnable ? undefined : goodsSn)
        },
      })
      // Codes wait for the goods editor, so it must be told when it does not open.
      opening.then((isOpen) => isOpen || answer(undefined), fail)
    })

  const document: StockDocument = {
    ...quantities,
    takeCode,
    createGoods: getUserAccResource('goodsManEdit') ? createGoods : undefined,
  }
  const scanner = useScanner(takeCode)

  const showPicker = stockPickerOf(document)
  const isPicking = ref(false)
  const isUnderPicker = computed(() => isPicking.value && !screen.isOnTop.value)

  const openPicker = () =>
    scanner.openAfterCodes(() => {
      isPicking.value = true
      return showPicker().finally(() => (isPicking.value = false))
    })
  /** A till has no camera, and its scanner is heard in the picker. */
  const scan = () => (isShowScannerMode() ? openPicker() : scanner.scanWithCamera())

  return {
    document,
    openPicker,
    isUnderPicker,
    scan,
    lateCodes,
    takeCode: scanner.take,
    isScanning: scanner.isHandling,
  }
}

/** The sorted lines of a stock document that has one line store, and their input. */
export function useStockLines(order: LineDocument, documentName: string) {
  const input = useStockInput(order, storeQuantities(order, documentName))
  const { sort, sortText, chooseSort } = useLineSort({ isIntroduced: true })
  const entries = computed<readonly GoodsEntry[]>((shown) =>
    input.isUnderPicker.value && shown ? shown : sortGoods(order.store.entries, sort.value),
  )
  return { ...input, entries, sortText, chooseSort }
}

import { computed, shallowRef, watch } from 'vue'
import { forgetStorehouses, getCompanyStorehouses } from '@/domain/company/api'
import { pickStorehouse } from '@/domain/company/pickers/stores'
import type { Storehouse } from '@/domain/company/types'
import { editDocument } from '@/domain/documents/editor/editedDocument'
import { useHeading } from '@/domain/documents/editor/useHeading'
import { askerOf, getGoodsListStoredCount, getUnitsOf } from '@/domain/lines/goodsDetails'
import type { StockFigures } from '@/domain/lines/rules/types'
import { isRequestFailure } from '@/foundation/core/http'
import { cut } from '@/foundation/core/numbers/exact'
import { withSpinner } from '@/foundation/platform'
import { useStockLines } from '../../lines/useStockLines'
import { TRANSFER_EDITOR } from './editorKind'
import { getOutDepots } from './opening'
import type { TransferOpening } from './types'
import { useTracking } from './useTracking'

/** The transfer with the parts that fill it in. */
export function useTransferParts(opening: TransferOpening) {
  const order = editDocument(TRANSFER_EDITOR, opening, 'transfer_edit')
  const { store, header } = order
  const heading = useHeading(order, {
    depotTitle: '选择调出仓库',
    leadsToList: false,
    getDepots: () => getOutDepots(opening),
  })
  const context = () => ({ partyId: 0, storehouseId: header.depotId })
  const lines = useStockLines({ store, context }, '调拨单')

  /** Stock and cost are those of the out warehouse. */
  async function reloadGoods() {
    const asker = askerOf({ store, context: context() })
    const goods = store.loadedGoods.map(({ goodId, goodsSn }) => ({ goodId, goodsSn }))
    store.forgetStock(goods)
    const units = await withSpinner(getUnitsOf(goods, asker))
    if (asker.storehouseId !== header.depotId) return
    store.refreshStock(units.filter((unit) => unit.main))
    if (!store.pricing || !store.policy.source.asksCostPrice) return
    const costs = new Map(units.map((unit) => [unit.goodsSn, unit.storeCostPrice]))
    store.setPricing(store.pricing, ({ goodsSn }) => ({ storeCostPrice: costs.get(goodsSn) }), true)
  }

  const inDepots = shallowRef(opening.inDepots)
  const pickedInDepot = shallowRef<Storehouse>()
  const inDepot = computed(() =>
    [...inDepots.value, pickedInDepot.value].find((depot) => depot?.id === header.inDepotId),
  )

  /** After a refused save, as the one that was chosen may have been stopped meanwhile. */
  async function readInDepotsAgain() {
    forgetStorehouses()
    inDepots.value = await getCompanyStorehouses()
    pickedInDepot.value = undefined
    header.inDepotId = inDepot.value?.id
  }

  async function chooseInDepot() {
    const chosen = await pickStorehouse({
      title: '选择调入仓库',
      selectedId: header.inDepotId,
      ofCompany: true,
      // The first transfer of a shop often waits for its second warehouse.
      leadsToList: true,
    })
    if (!chosen) return
    pickedInDepot.value = chosen
    header.inDepotId = chosen.id
  }

  /** By goods number. It is only for the eye, and may be hidden from a member of another shop. */
  const inStock = shallowRef(new Map<string, StockFigures>())
  watch(
    () => header.inDepotId,
    () => (inStock.value = new Map()),
  )
  watch([() => header.inDepotId, lines.entries], reloadInStoreNum, { immediate: true })

  async function reloadInStoreNum() {
    const { inDepotId } = header
    const missing = store.entries
      .map(({ goodsSn }) => goodsSn)
      .filter((sn) => !inStock.value.has(sn))
    if (!inDepotId || missing.length === 0) return
    try {
      const counts = await getGoodsListStoredCount(inDepotId, missing)
      if (inDepotId !== header.inDepotId) return
      inStock.value = new Map([...inStock.value, ...counts])
    } catch (error) {
      if (!isRequestFailure(error)) throw error
    }
  }

  function inBeforeNumberOf(goodsSn: string) {
    const number = inStock.value.get(goodsSn)?.number
    return number === undefined ? undefined : cut(number, store.policy.quantityPrecision)
  }

  const tracked = useTracking(order, heading)

  /** The out warehouse whose goods and batches are shown. */
  let readDepotId = header.depotId
  async function readDepot() {
    const { depotId } = header
    await Promise.all([reloadGoods(), tracked.reloadGoodsBatch()])
    readDepotId = depotId
  }
  watch(() => header.depotId, readDepot)

  /** Before a save, as that may have failed: goods would leave at another warehouse's cost and batch. */
  async function prepare() {
    if (readDepotId !== header.depotId) await readDepot()
    return true
  }

  return {
    ...order,
    heading,
    lines,
    prepare,
    tracked,
    inDepot,
    chooseInDepot,
    readInDepotsAgain,
    inBeforeNumberOf,
  }
}

export type TransferParts = ReturnType<typeof useTransferParts>

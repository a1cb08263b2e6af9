import {
  getCompanyStorehouses,
  getEnabledStockStorehouses,
  getStorehouses,
} from '@/domain/company/api'
import type { Storehouse } from '@/domain/company/types'
import { setting } from '@/domain/company/settings'
import type { Backup } from '@/domain/documents/editor/backup'
import {
  loadUnchanged,
  requireDraft,
  restoredHeader,
  tellOfFinerFigures,
} from '@/domain/documents/editor/openingSteps'
import { askerOf, getUnitsOf } from '@/domain/lines/goodsDetails'
import { quantitiesOf, type SavedLine, toEditedLine } from '@/domain/lines/rules/savedLines'
import type { GoodsUnitRow, OrderLine } from '@/domain/lines/rules/types'
import { withGoodIds } from '@/domain/lines/search/api'
import { LineStore } from '@/domain/lines/store/lineStore'
import { groupBy, uniqueArray } from '@/foundation/core/collections/collections'
import { unlessFailed } from '@/foundation/core/http'
import { add, product } from '@/foundation/core/numbers/exact'
import { getTransfer, transferPictures } from '../api'
import { TRANSFER } from '../kind'
import type { TransferCopy, TransferEditParams, TransferSerialNo } from '../types'
import { transferPolicy } from './editorKind'
import type { Tracking, TransferBackup, TransferOpening } from './types'

type Wanted = GoodsUnitRow & Pick<OrderLine, 'quantity' | 'truePrice'>

/** An opening before its lines were put into a store. */
type Sketch = Omit<TransferOpening, 'lists' | 'inDepots' | 'store' | 'payments'> & {
  lines: readonly Wanted[]
  keepsPrices?: boolean
}

/** A sale may have several lines of one unit, which become one. A unit that is gone is counted in the main one. */
function putIn(store: LineStore, wanted: Wanted, keepsPrice?: boolean) {
  const own = store.lineOfUnit(wanted.goodsSn, wanted.unitId)
  const line = own ?? store.lineOfUnit(wanted.goodsSn)
  if (!line) return
  const added = own ? wanted.quantity : product(wanted.quantity, wanted.rate)
  const { truePrice } = own && keepsPrice && store.pricing ? wanted : line
  const quantity = add(line.quantity, added)
  store.loadOver({ ...line, quantity, price: truePrice, truePrice })
}

/**
 * Goods leave from the user's own shops. By a draft they leave from the warehouse that it names, where
 * she may see its stock.
 */
export async function getOutDepots({ stored }: Pick<Sketch, 'stored'>): Promise<Storehouse[]> {
  const [own, seen] = await Promise.all([getStorehouses(), getEnabledStockStorehouses()])
  const named = seen.filter(({ id }) => id === Number(stored?.outStorehouseId))
  return uniqueArray([...own, ...named], 'id')
}

async function open({ lines, keepsPrices, ...sketch }: Sketch): Promise<TransferOpening> {
  const [allDept, inDepots] = await Promise.all([getOutDepots(sketch), getCompanyStorehouses()])
  const keptDepot = allDept.find(({ id }) => id === sketch.header.depotId)
  // A draft whose warehouse is stopped must not leave from the first of hers unnoticed.
  const depotId = keptDepot?.id ?? (sketch.saved ? undefined : allDept[0]?.id)
  const inDepotId = inDepots.find(({ id }) => id === sketch.header.inDepotId)?.id

  const store = new LineStore(transferPolicy())
  const goods = uniqueArray([...lines], 'goodsSn').map(({ goodId, goodsSn }) => ({
    goodId,
    goodsSn,
  }))
  const asker = askerOf({ store, context: { partyId: 0, storehouseId: depotId } })
  store.addGoods(await getUnitsOf(await withGoodIds(goods, asker), asker))
  // Goods that are not found any more stay: less must not leave than the draft says.
  store.addGoods(lines.filter(({ goodsSn }) => !store.entryOf(goodsSn)))
  for (const line of lines) putIn(store, line, keepsPrices && !!keptDepot)
  return {
    ...sketch,
    store,
    inDepots,
    payments: [],
    lists: { allDept, totalAccounts: [] },
    header: { ...sketch.header, depotId, inDepotId },
    tracking: keptDepot ? sketch.tracking : {},
  }
}

function linesOf(goodsGroup: readonly SavedLine[], serialNos: readonly TransferSerialNo[] = []) {
  const policy = transferPolicy()
  tellOfFinerFigures(quantitiesOf(goodsGroup), policy)
  const lines = goodsGroup.map((line) => toEditedLine(line, policy))
  /** All of a SKU leaves from one batch. Where its lines name several, the user chooses. */
  const batchOf = ([first, ...others]: typeof lines) =>
    others.every(({ batch }) => batch?.batchSn === first?.batch?.batchSn) ? first?.batch : undefined
  const tracking: Tracking = Object.fromEntries(
    [...groupBy(lines, ({ goodsSn }) => goodsSn)].map(([goodsSn, ofSku]) => [
      goodsSn,
      {
        batch: batchOf(ofSku),
        serialNos: serialNos.filter((serial) => serial.goodsSn === goodsSn),
      },
    ]),
  )
  return { lines, tracking }
}

async function loadDraft(orderNo: string) {
  const transfer = await getTransfer(orderNo)
  requireDraft(transfer.order.state, TRANSFER)
  const pictures = (await unlessFailed(transferPictures(orderNo).list())) ?? []
  const order = { ...transfer.order, ordersSn: orderNo }
  return {
    ...transfer,
    order,
    asSaved: { saved: order, stored: transfer.stored, pictures },
  }
}

async function sketchOfDraft(orderNo: string): Promise<Sketch> {
  const { order, goodsGroup, serialNos, hasPrices, asSaved } = await loadDraft(orderNo)
  return {
    ...linesOf(goodsGroup, serialNos),
    ...asSaved,
    keepsPrices: hasPrices,
    header: {
      depotId: order.outStorehouseId,
      inDepotId: order.inStorehouseId,
      remark: order.remark,
      otherCost: 0,
      businessTime: (!setting('autoRefreshDateSwitch') && order.businessTime) || Date.now(),
    },
    isUnsaved: false,
  }
}

const sketchOfNew = (copy?: TransferCopy): Sketch => ({
  ...linesOf(copy?.goodsGroup ?? []),
  header: {
    depotId: copy?.order.outStorehouseId,
    inDepotId: copy?.order.inStorehouseId,
    remark: '',
    otherCost: 0,
    businessTime: Date.now(),
    followsClock: true,
  },
  pictures: [],
  isCopy: !!copy,
  isUnsaved: !!copy,
})

export const openTransfer = async ({ orderNo, copyOrder }: TransferEditParams) =>
  open(orderNo ? await sketchOfDraft(orderNo) : sketchOfNew(copyOrder))

/** Gives nothing for changes to a draft that has moved on: as a new transfer they would move twice. */
export async function openBackup(backup: Backup<TransferBackup>) {
  const draft = backup.saved && (await loadUnchanged(TRANSFER, backup.saved, loadDraft))
  if (backup.saved && !draft) return undefined
  return open({
    lines: backup.goodsGroup,
    keepsPrices: true,
    tracking: backup.own.tracking,
    header: restoredHeader(backup, Date.now()),
    pictures: backup.pictures,
    saved: draft?.order,
    ...(draft && 'asSaved' in draft && draft.asSaved),
    isUnsaved: true,
  })
}

import { setting } from '@/domain/company/settings'
import { findClient } from '@/features/clients/api'
import { AppContext } from '@/foundation/core/appContext'
import { RequestError } from '@/foundation/core/http'
import { uniqueArray } from '@/foundation/core/collections/collections'
import { getStorageLocationsByGoodsSnList } from '@/domain/goods/api/locations'
import { offerGoodsById } from '@/domain/lines/goodsDetails'
import { LineStore } from '@/domain/lines/store/lineStore'
import type { OrderLine } from '@/domain/lines/rules/types'
import { getOrder, ORDER_PICTURE_PATHS, getServerTime, validateOrderEdit } from '../api'
import { lastSaleChoices, getListFirstClient, getLastClient } from '../lastOrder'
import { linesOfCopy, linesOfOrder, stockHeldBy } from '../rules/orderLines'
import { promotionsOfOrder } from '../rules/promotions'
import type { SaleEditParams } from '../room'
import { saleLinePolicy, setClient } from '../linePolicy'
import { getAllData } from '../startApi'
import type { OrderDetail, OrderHeader, SaleClient } from '../types'
import { ORDER_STATE } from '@/domain/documents/types'
import type { Backup } from '@/domain/documents/editor/backup'
import { loadLines, loadUnchanged, restoredHeader } from '@/domain/documents/editor/openingSteps'
import { storedPictures } from '@/domain/documents/picturesApi'
import { isCurrentNumber } from '@/domain/documents/settings'
import { ANONYMOUS_CLIENT, getClientFacts } from '../orderClient/clientFacts'
import type { SaleBackup, SaleOpening } from './types'

/** An opening before its lines were put into a store and its client was looked up. */
type Sketch = Omit<SaleOpening, 'lists' | 'store' | 'clientFacts'> & { lines: readonly OrderLine[] }

const SELF_PICK_UP = 1

const refusal = (message?: string) => new RequestError('refused', { message })

const clientOfOrder = ({ clientId, clientName = '' }: Partial<OrderHeader>): SaleClient =>
  clientId ? { val: clientId, text: clientName } : ANONYMOUS_CLIENT

async function getDefaultClient(): Promise<SaleClient | undefined> {
  const choice = setting('salesDefaultCustomer')
  if (choice === 'lastClient') return getLastClient()
  return choice === 'firstClient' ? getListFirstClient() : undefined
}

function sketchOfNew({ copyOrder, saleClient }: SaleEditParams, now: number): Sketch {
  const lines = linesOfCopy(copyOrder?.goodsGroup ?? [], saleLinePolicy())
  const { depotId, remark = '' } = copyOrder?.order ?? {}
  return {
    lines,
    saleClient: saleClient ?? clientOfOrder(copyOrder?.order ?? {}),
    header: {
      depotId,
      remark,
      salerId: AppContext.mainUserInfo?.id,
      businessTime: now,
      otherCost: 0,
    },
    promotions: {},
    pictures: [],
    payments: [],
    delivery: { deliveryType: SELF_PICK_UP },
    isUnsaved: lines.length > 0,
  }
}

async function sketchOfSaved(detail: OrderDetail, now: number): Promise<Sketch> {
  const { order } = detail
  const { depotId, salerId, pickUpTime, remark, otherCost, wipeZero, otherAccountItemId } = order
  const movesToToday = order.state === ORDER_STATE.draft && setting('autoRefreshDateSwitch')
  return {
    lines: linesOfOrder(detail, saleLinePolicy()),
    saleClient: clientOfOrder(order),
    header: {
      ...{ depotId, salerId, pickUpTime, remark, otherCost, wipeZero },
      businessTime: movesToToday ? now : order.businessTime,
      otherAccountItem: otherAccountItemId
        ? { id: otherAccountItemId, name: order.otherAccountItemName }
        : undefined,
    },
    promotions: promotionsOfOrder(order),
    pictures: await storedPictures(ORDER_PICTURE_PATHS, order.id).list(),
    payments: detail.saleCombinedPays,
    delivery: detail.orderDelivery ?? { deliveryType: SELF_PICK_UP },
    saved: order,
    booked:
      order.state === ORDER_STATE.sold
        ? {
            depotName: order.depotName,
            receiptFinished: order.receiptFinished,
            held: stockHeldBy(detail, isCurrentNumber()),
          }
        : undefined,
    isUnsaved: false,
  }
}

async function getEditableOrder(ordersSn: string, isOrderEdit = false): Promise<OrderDetail> {
  const [detail, check] = await Promise.all([
    getOrder(ordersSn),
    isOrderEdit ? validateOrderEdit(ordersSn) : undefined,
  ])
  if (check && !check.allowed) throw refusal(check.message)
  if (!check && detail.order.state !== ORDER_STATE.draft) {
    throw refusal('该销售单已不是草稿，请在销售单列表中查看')
  }
  return detail
}

/** Copied lines name the places in the warehouse that they came from. An order can do without. */
async function withStorageLocations(lines: readonly OrderLine[], depotId: number | undefined) {
  if (lines.length === 0) return lines
  const goodsSns = uniqueArray(lines.map(({ goodsSn }) => goodsSn))
  const found = await getStorageLocationsByGoodsSnList(goodsSns).catch(() => [])
  const here = found.filter(({ storehouseId }) => storehouseId === depotId)
  const names = new Map(here.map((row) => [row.goodsSn, row.storageLocationNames.join()]))
  return lines.map((line) => ({ ...line, storageLocationName: names.get(line.goodsSn) ?? '' }))
}

async function open(
  { lines, ...sketch }: Sketch,
  lists: SaleOpening['lists'],
): Promise<SaleOpening> {
  const { saleClient, saved } = sketch
  const isOffered = lists.allDept.some(({ id }) => id === sketch.header.depotId)
  const keepsDepot = isOffered || saved?.state === ORDER_STATE.sold
  const depotId = keepsDepot
    ? sketch.header.depotId
    : lastSaleChoices.getLastDepot(lists.allDept)?.id

  const store = new LineStore(saleLinePolicy())
  const context = { partyId: saleClient.val, storehouseId: depotId, ordersSn: saved?.ordersSn }
  const units = await loadLines(
    { store, context },
    saved ? lines : await withStorageLocations(lines, depotId),
  )
  if (!keepsDepot) store.leaveWarehouse()
  const clientFacts = await getClientFacts(saleClient.val, store, saved?.ordersSn)
  setClient(store, clientFacts.terms, clientFacts.offers)
  store.addGoods(units)
  return { ...sketch, header: { ...sketch.header, depotId }, lists, store, clientFacts }
}

/** A remembered client may have been deleted since. The order then opens without her. */
async function ifStillOnFile(client = ANONYMOUS_CLIENT): Promise<SaleClient> {
  return client.val === 0 || (await findClient(client.val)) ? client : ANONYMOUS_CLIENT
}

/** An order that was opened from a goods item starts with one of it. */
async function withGoods(opening: SaleOpening, goodsId: number | undefined): Promise<SaleOpening> {
  if (!goodsId) return opening
  const { store, saleClient, header } = opening
  const context = { partyId: saleClient.val, storehouseId: header.depotId }
  const rows = await offerGoodsById({ store, context }, [goodsId])
  const line = rows[0] && store.lineOfUnit(rows[0].goodsSn)
  if (line) store.stepQuantity(line, 1)
  return { ...opening, isUnsaved: true }
}

export async function openOrder(params: SaleEditParams): Promise<SaleOpening> {
  const [lists, now, detail] = await Promise.all([
    getAllData(),
    getServerTime(),
    params.ordersSn ? getEditableOrder(params.ordersSn, params.isOrderEdit) : undefined,
  ])
  if (detail) return open(await sketchOfSaved(detail, now), lists)
  const sketch = sketchOfNew(params, now)
  const namesClient = params.saleClient ?? params.copyOrder
  const saleClient = namesClient ? sketch.saleClient : await ifStillOnFile(await getDefaultClient())
  return withGoods(await open({ ...sketch, saleClient }, lists), params.goodsId)
}

/** Gives nothing for changes to an order that has moved on: as a new order they would sell twice. */
export async function openBackup(
  backup: Backup<SaleBackup>,
  { lists }: SaleOpening,
): Promise<SaleOpening | undefined> {
  const now = await getServerTime()
  const detail = backup.saved && (await loadUnchanged(backup.saved, getOrder))
  if (backup.saved && !detail) return undefined
  const base = detail ? await sketchOfSaved(detail, now) : sketchOfNew({}, now)
  const saleClient = await ifStillOnFile(backup.own.saleClient)
  const isSameClient = saleClient.val === backup.own.saleClient.val
  const sketch: Sketch = {
    ...base,
    saleClient,
    promotions: isSameClient ? backup.own.promotions : {},
    payments: isSameClient ? backup.payments : [],
    lines: backup.goodsGroup,
    header: restoredHeader(backup, now),
    pictures: detail ? base.pictures : backup.pictures,
    isUnsaved: true,
  }
  return open(sketch, lists)
}

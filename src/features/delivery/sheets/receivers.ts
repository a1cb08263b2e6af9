import { kindOfNumber } from '@/domain/documents/kinds'
import type { SheetReceiver } from '@/domain/printing/parcels/types'
import type { PrintJob } from '@/domain/printing/types'
import { findClient } from '@/features/clients/api'
import type { Client } from '@/features/clients/types'
import { OrderType } from '@/foundation/core/constants/orderType'
import { isRequestFailure, RequestError } from '@/foundation/core/http'
import { type Address, spellAddress } from '@/foundation/core/places/addressTexts'
import { areaIdsOf as clientAreaIds } from '@/foundation/core/places/areaFields'
import { shownNumber } from '@/foundation/core/text/phoneNumbers'
import { getExpressOrders } from '../expressApi'
import type { Recipient } from '../expressTypes'
import { areaIdsOf } from '../rules/expressOrders'
import { getOrdersDestination, getShippedSale } from './sheetApi'

/** A street without its province and city brings no parcel anywhere, so the areas must load. */
export const spell = (
  [provinceId, cityId, countyId]: readonly Address['countyId'][],
  address?: string,
): Promise<string> =>
  spellAddress({ provinceId, cityId, countyId, address }).catch(() => {
    throw new RequestError('noReply', { message: '获取数据过程中异常！' })
  })

export const clientAddress = (client: Client) => spell(clientAreaIds(client), client.address)

/** Without the client's record the sheet still prints, and the address is written by hand. */
const clientIfAny = (id: number) =>
  findClient(id).catch((error: unknown) => {
    if (!isRequestFailure(error)) throw error
  })

/** Every sale has a delivery record, also one that is picked up. Where that is silent, the client counts. */
async function receiverOfSale(orderSn: string): Promise<SheetReceiver> {
  const { order, orderDelivery: delivery } = await getShippedSale(orderSn)
  const { contact, contactNumber, toPoint } = delivery
  const hasAddress = toPoint || delivery.recipientProvincesId
  const isWhole = contact && contactNumber && hasAddress
  const client = !isWhole && order.clientId ? await clientIfAny(order.clientId) : undefined
  return {
    orderSn,
    name: contact || client?.clientName || order.clientName || '',
    phone: contactNumber || shownNumber(client?.cellphone),
    address: await (!hasAddress && client
      ? clientAddress(client)
      : spell(areaIdsOf(delivery), toPoint)),
    remark: order.remark ?? '',
  }
}

/** In the order of the numbers. An order that is gone gets no sheet. */
function receiversOf<Row extends Recipient & { remark?: string }>(
  orderSns: string[],
  rows: Row[],
  numberOf: (row: Row) => string | undefined,
): Promise<SheetReceiver[]> {
  const found = orderSns.flatMap((orderSn) => {
    const row = rows.find((one) => numberOf(one) === orderSn)
    return row ? { orderSn, row } : []
  })
  return Promise.all(
    found.map(async ({ orderSn, row }) => ({
      orderSn,
      name: row.recipientName ?? '',
      phone: row.recipientCellphone ?? '',
      address: await spell(areaIdsOf(row), row.recipientDetailsAddr),
      remark: row.remark ?? '',
    })),
  )
}

export async function loadReceivers({ sn, isOfExpressOrders }: PrintJob) {
  const orderSns = [sn].flat()
  if (isOfExpressOrders) {
    // Without a page size, those beyond the back end's first page would get no sheet.
    const asked = { orderSns: orderSns.join(','), page: 1, pageSize: orderSns.length }
    const { rows } = await getExpressOrders(asked, { ignoreError: true })
    return receiversOf(orderSns, rows, (row) => row.orderSn)
  }
  if (typeof sn === 'string' && kindOfNumber(sn)?.orderType !== OrderType.saleReturnOrder) {
    return [await receiverOfSale(sn)]
  }
  return receiversOf(orderSns, await getOrdersDestination(orderSns), (row) => row.ordersSn)
}

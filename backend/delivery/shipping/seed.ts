/*
 * Fills the shipping tables with sample senders, companies, net points and one client's delivery.
 * The records have fixed ids, which other code can refer to through the exported constants. Rows
 * go in by dependence: senders before the companies that name them, companies before their net
 * points, and the client's delivery last, since it uses a net point's id.
 */
import { DeliveryServiceType, DeliveryTypes } from '@/domain/documents/delivery/types'
import { CLIENTS } from '../../books/seed/fixed'
import type { Database } from '../../frame/database'
import { ACCREDIT, setAccredit, SHIPPING_ADDRESSES, standardTemplatesOf } from './courier'
import { saveClientDelivery } from './deliveries'

const { normal, cainiao } = DeliveryServiceType

/**
 * Only the shop's sender carries status 1 and is thus the default; the other gets 0 from the
 * column's default. A second one with status 1 would make defaultSenderId ambiguous.
 */
export const SENDERS = {
  shop: {
    id: 1,
    senderName: '总店发货部',
    senderMobile: '057188001234',
    status: 1,
    senderProvincesId: 330000,
    senderCityId: 330100,
    senderCountyId: 330102,
    senderDetailsAddr: '秋涛路128号',
  },
  south: {
    id: 2,
    senderName: '城南仓老陈',
    senderMobile: '13800001234',
    senderProvincesId: 330000,
    senderCityId: 330100,
    senderCountyId: 330109,
    senderDetailsAddr: '新街街道物流园6号库',
  },
}

/**
 * Both kinds of delivery are covered. The two cainiao companies lack a sender and template here;
 * seedShipping adds them through waybillSetting.
 */
export const DELIVERY_COMPANIES = {
  /** A normal company with two net points. */
  freight: { id: 1, name: '德邦物流', deliveryType: normal, logisticsCompanyId: 7 },
  /** Linked to no express company, so it cannot be traced. */
  unlinked: { id: 2, name: '城际专线', deliveryType: normal },
  zto: { id: 3, name: '中通电子面单', deliveryType: cainiao, logisticsCompanyId: 2 },
  sf: { id: 4, name: '顺丰电子面单', deliveryType: cainiao, logisticsCompanyId: 1 },
}

/**
 * The columns that only a waybill company needs, to be spread over its base row.
 */
function waybillSetting(cpCode: string, deliverySenderId: number) {
  // The first template of the carrier is taken; with an empty list its url and name are undefined.
  const [template] = standardTemplatesOf(cpCode)
  return {
    deliverySenderId,
    orderOnlineType: DeliveryTypes.CAINIAO,
    cainiaoAddrsDetails: Object.values(SHIPPING_ADDRESSES[0] ?? {}).join(),
    printTemplateUrl: template?.standardTemplateUrl,
    printTemplateName: template?.standardTemplateName,
    printTemplateSize: '76*130',
  }
}

export function seedShipping(db: Database): void {
  const { freight, unlinked, zto, sf } = DELIVERY_COMPANIES
  // Both waybill companies are of the CAINIAO kind, for which subscribing asks whether the account
  // is authorised.
  setAccredit(db, ACCREDIT.fully)
  for (const sender of Object.values(SENDERS)) db.insert('deliverySenders', sender)
  db.insert('deliveryCompanies', freight)
  db.insert('deliveryCompanies', unlinked)
  db.insert('deliveryCompanies', { ...zto, ...waybillSetting('ZTO', SENDERS.shop.id) })
  db.insert('deliveryCompanies', { ...sf, ...waybillSetting('SF', SENDERS.south.id) })

  // Passes on what the insert returns, which is used below as the net point's id.
  const netPoint = (deliveryCompanyId: number, name: string, phone: string, address: string) =>
    db.insert('netPoints', { deliveryCompanyId, name, phone, address })
  const deliveryNetId = netPoint(freight.id, '秋涛路营业部', '0571-88002001', '秋涛路260号')
  netPoint(freight.id, '萧山营业部', '0571-88002002', '建设一路88号')
  netPoint(zto.id, '上城一部', '0571-88003001', '清江路36号')

  // Takes the active client with the highest id above that of CLIENTS.stopped, so that client's id
  // must stay below those meant to be found.
  const client = db.get<{ id: number; clientName: string }>(
    'SELECT id, clientName FROM clients WHERE id > ? AND status = 1 ORDER BY id DESC',
    CLIENTS.stopped.id,
  )
  // Without such a client only the client's delivery is left out; the rows above stay.
  if (!client) return
  saveClientDelivery(db, client.id, {
    deliveryType: normal,
    deliveryId: freight.id,
    deliveryNetId,
    deliveryNetPhone: '0571-88002001',
    contact: client.clientName,
    contactNumber: '13700005678',
    toPoint: '中山东路56号',
    recipientProvincesId: 330000,
    recipientCityId: 330200,
    recipientCountyId: 330203,
  })
}

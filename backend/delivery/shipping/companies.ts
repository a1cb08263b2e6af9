/*
 * Keeps the shop's delivery companies with their net points, and checks which of them a delivery
 * may use. A company points to a carrier in the fixed list by id, and the carrier's codes are
 * added when companies are listed. Saving checks the input first, then writes the company, then
 * its net points, and last brings its express orders in line. Refusals stand inside expressions
 * throughout, so the code after them counts on refuse not returning.
 */
import {
  type CompanyDocument,
  type DeliveryCompany,
  DeliveryServiceType,
  DeliveryTypes,
  type NetPoint,
  type WaybillSetting,
} from '@/domain/documents/delivery/types'
import { type Call, endpoint } from '../../frame/area'
import { type Database, IN_LIST } from '../../frame/database'
import { readPage } from '../../frame/pages'
import { ok, refuse } from '../../frame/replies'
import { EXPRESS_COMPANIES, expressCompanyOf } from './expressCompanies'
import { findSender } from './senders'

export type CompanyRow = DeliveryCompany & WaybillSetting

export const findCompany = (db: Database, id: number | null | undefined) =>
  db.get<CompanyRow>('SELECT * FROM deliveryCompanies WHERE id = ?', id)

const GONE = '物流公司不存在或已被删除'

/** The company that a delivery or an express order of this kind names. */
export function companyFor(db: Database, id: number | null | undefined, deliveryType: number) {
  // An id of 0 counts as none chosen, while an id without a row gets the other message.
  const company = findCompany(db, id || refuse('需要选择物流公司')) ?? refuse(GONE)
  // The check goes one way: a company with waybills may also carry a normal delivery.
  if (deliveryType === DeliveryServiceType.cainiao && company.deliveryType !== deliveryType) {
    refuse(`${company.name}未开通电子面单`)
  }
  return company
}

const netPointsOf = (db: Database, id: number) =>
  db.all<NetPoint>(
    'SELECT id, name, phone, address FROM netPoints WHERE deliveryCompanyId = ? ORDER BY id',
    id,
  )

/**
 * Leaves out the waybill settings of the row. A company without a known carrier gets empty codes,
 * but no carrier name.
 */
function listed(db: Database, row: CompanyRow): DeliveryCompany {
  const { id, name, deliveryType, logisticsCompanyId, deliverySenderId, siteUrl } = row
  const carrier = expressCompanyOf(logisticsCompanyId)
  return {
    id,
    name,
    deliveryType,
    logisticsCompanyId,
    deliverySenderId,
    siteUrl,
    netPoints: netPointsOf(db, id),
    cainiaoCode: carrier?.cainiaoCode ?? '',
    kdnCode: carrier?.kdnCode ?? '',
    logisticsCompanyCode: carrier?.logisticsCompanyCode,
    logisticsCompanyName: carrier?.name,
  }
}

/**
 * A null id falls back to the row's own id and so matches every company, and an empty search key
 * is found in every name. One statement thus serves with or without either filter.
 */
function companyPage(call: Call) {
  const { db, input } = call
  const page = readPage<CompanyRow>(
    call,
    `SELECT * FROM deliveryCompanies
     WHERE id = coalesce(:id, id) AND instr(lower(name), lower(:searchKey)) ORDER BY id`,
    { id: input.number('id'), searchKey: input.text('searchKey') },
  )
  return { ...page, rows: page.rows.map((row) => listed(db, row)) }
}

const askedCompany = ({ db, input }: Call) =>
  findCompany(db, input.requiredNumber('id')) ?? refuse(GONE)

/**
 * Makes the stored points equal to the sent list. With 1, 2 and 3 stored, sending 2 and a point
 * without id deletes 1 and 3, updates 2 and inserts the new one. An empty list deletes them all.
 */
function saveNetPoints(db: Database, deliveryCompanyId: number, points: NetPoint[]) {
  const own = netPointsOf(db, deliveryCompanyId).map(({ id }) => id)
  const gone = own.filter((id) => !points.some((point) => point.id === id))
  db.run(`DELETE FROM netPoints WHERE id ${IN_LIST}`, JSON.stringify(gone))
  for (const { id, name, phone, address } of points) {
    const row = { name: name || refuse('请填写名称！'), phone: phone ?? '', address: address ?? '' }
    // An id that is not this company's own is inserted as a new point, so another company's point
    // is never overwritten.
    if (id && own.includes(id)) db.update('netPoints', id, row)
    else db.insert('netPoints', { ...row, deliveryCompanyId })
  }
}

/**
 * Looks in deliveries and in express orders, since either may still refer to the company.
 */
function isUsedForWaybills(db: Database, id: number) {
  const sql = `
    SELECT 1 FROM deliveries WHERE deliveryId = :id AND deliveryType = 5
    UNION SELECT 1 FROM expressOrders WHERE deliveryCompanyId = :id AND deliveryType = 5`
  return db.get(sql, { id }) !== undefined
}

function saveCompany({ db, input }: Call) {
  const { deliveryCompany: sent, netPoints } = input.jsonWith<CompanyDocument>(
    {
      deliveryCompany: {
        id: 'number',
        name: 'text',
        deliveryType: 'number',
        siteUrl: 'text',
        logisticsCompanyId: 'number',
        deliverySenderId: 'number',
        orderOnlineType: 'number',
        cainiaoAddrsDetails: 'text',
        printTemplateUrl: 'text',
        printTemplateName: 'text',
        printTemplateSize: 'text',
        sfPaymentType: 'number',
        sfExpType: 'number',
        monthAccount: 'text',
      },
      netPoints: [{ id: 'number', name: 'text', phone: 'text', address: 'text' }],
    },
    'deliveryCompany',
  )
  // Without an id this stays undefined, which marks a new company in all the steps below.
  const stored = sent.id ? (findCompany(db, sent.id) ?? refuse(GONE)) : undefined
  const name = sent.name?.trim() || refuse('请填写名称！')
  // A stored company is left out of its own name check. For a new one there is no id to leave out,
  // and IS NOT then holds for every row, where != would give null and let the duplicate through.
  if (db.get('SELECT 1 FROM deliveryCompanies WHERE name = ? AND id IS NOT ?', name, stored?.id)) {
    refuse('物流名称已存在')
  }
  const issuesWaybills = sent.deliveryType === DeliveryServiceType.cainiao
  // Only the change to a normal company is held back; other fields of a used company may still
  // change.
  if (stored && !issuesWaybills && isUsedForWaybills(db, stored.id)) {
    refuse('该物流已有电子面单，不能改为普通物流')
  }
  // Carrier and sender are looked up instead of copied, so an id that finds nothing is not stored.
  // The online type is kept for waybill companies only, and a missing one or 0 becomes CAINIAO.
  const row = {
    name,
    deliveryType: issuesWaybills ? DeliveryServiceType.cainiao : DeliveryServiceType.normal,
    logisticsCompanyId: expressCompanyOf(sent.logisticsCompanyId)?.id,
    deliverySenderId: findSender(db, sent.deliverySenderId)?.id,
    siteUrl: sent.siteUrl ?? '',
    orderOnlineType: issuesWaybills ? sent.orderOnlineType || DeliveryTypes.CAINIAO : null,
    cainiaoAddrsDetails: sent.cainiaoAddrsDetails ?? '',
    printTemplateUrl: sent.printTemplateUrl ?? '',
    printTemplateName: sent.printTemplateName ?? '',
    printTemplateSize: sent.printTemplateSize ?? '',
    sfPaymentType: sent.sfPaymentType || null,
    monthAccount: sent.monthAccount ?? '',
    sfExpType: sent.sfExpType || null,
  }
  if (stored) db.update('deliveryCompanies', stored.id, row)
  const id = stored?.id ?? db.insert('deliveryCompanies', row)
  // A request without net points leaves the stored ones as they are, unlike one with an empty
  // list.
  if (netPoints) saveNetPoints(db, id, netPoints)
  // A parcel that has its number stays with the carrier that gave it.
  db.run(
    `UPDATE expressOrders SET logisticsCompanyId = ?
     WHERE deliveryCompanyId = ? AND (deliverySn = '' OR logisticsCompanyId IS NULL)`,
    row.logisticsCompanyId,
    id,
  )
  return ok({ id })
}

export const companyEndpoints = [
  endpoint('/admin/inner/delivery/eshopLogisticsCompanyListJSON.ac', () => EXPRESS_COMPANIES),
  endpoint('/admin/inner/delivery/allDeliveryCompanys.ac', ({ db }) =>
    db.all<CompanyRow>('SELECT * FROM deliveryCompanies ORDER BY id').map((row) => listed(db, row)),
  ),
  endpoint('/admin/inner/delivery/getDeliveryCompanys.ac', companyPage),
  endpoint('/admin/inner/delivery/deliveryCompanyListJSON.ac', companyPage),

  endpoint('/admin/inner/delivery/deliveryCompanyGet.ac', (call): CompanyDocument => {
    // Gives the whole stored row, waybill settings included, which the lists leave out.
    const deliveryCompany = askedCompany(call)
    return { deliveryCompany, netPoints: netPointsOf(call.db, deliveryCompany.id) }
  }),
  endpoint('/admin/inner/delivery/saveDeliveryCompany.ac', saveCompany),
  endpoint('/admin/inner/delivery/deliveryCompanyDelete.ac', (call) =>
    call.db.deleteUnlessUsed('deliveryCompanies', 'id', askedCompany(call).id)
      ? ok()
      : refuse('物流已被使用'),
  ),
]

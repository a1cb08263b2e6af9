import type { OpeningDebt } from '@/domain/ledger/types'
import type { SortChoice } from '@/foundation/core/collections/sortChoice'
import {
  accepted,
  diraServices,
  pageOf,
  RequestError,
  StatusCode,
  unlessRefused,
  type Envelope,
  type OptionListPage,
  type RowsPage,
  type SaveTicket,
} from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { preciseBeijingTime } from '@/foundation/core/time/dates'
import { changingSuppliers } from './staleMarks'
import type { Supplier, SupplierChoice, SupplierVO } from './types'

type SentDiscount = number | string | null | undefined

/** Unlike a client's, a discount of 0 counts. */
const discountOf = (sent: SentDiscount) => (sent == null || sent === '' ? 100 : Number(sent))

const toSupplier = (sent: Sent<Supplier>): Supplier => ({
  ...sent,
  id: sent.id ?? 0,
  supplierName: sent.supplierName ?? '',
  handler: sent.handler ?? '',
  // Either may arrive as a number.
  cellphone: String(sent.cellphone ?? ''),
  phone: String(sent.phone ?? ''),
  email: sent.email ?? '',
  discount: discountOf(sent.discount),
  showOrder: sent.showOrder ?? 100,
  status: sent.status ?? 1,
  provinceId: sent.provinceId ?? '',
  cityId: sent.cityId ?? '',
  countyId: sent.countyId ?? '',
  address: sent.address ?? '',
  balance: sent.balance ?? 0,
  initDebtAmount: sent.initDebtAmount ?? undefined,
  initDebtTime: sent.initDebtTime ?? undefined,
  initDebtRemark: sent.initDebtRemark ?? undefined,
})

export const toSupplierChoice = ({ id, supplierName, discount }: Supplier): SupplierChoice => ({
  id,
  text: supplierName,
  discount,
})

interface RecordReply {
  objSupplier?: Sent<Supplier> | null
}

export async function getSupplier(id: number): Promise<Supplier> {
  const path = '/admin/inner/supplier/supplierGet.ac'
  const { objSupplier } = unlessRefused(
    await diraServices.post<RecordReply>(path, undefined, { params: { id } }),
  )
  if (!objSupplier) throw new RequestError('refused', { message: '供应商不存在或已被删除' })
  return toSupplier({ id, ...objSupplier })
}

/** What the shop owes him, for whoever writes an order: it needs no right to see his ledger. */
export async function getSupplierBalance(supplierId?: number): Promise<number> {
  if (!supplierId) return 0
  const reply = await diraServices.post<{ banlance?: number | null }>(
    '/admin/inner/finance/banlance/getBanlanceSupplierFromPurchase.ac',
    undefined,
    { params: { supplierId } },
  )
  return unlessRefused(reply).banlance ?? 0
}

/** The picker's page. `activeOnly` leaves the disabled ones out. */
export async function searchSuppliers(page: number, searchKey: string, activeOnly: boolean) {
  type Option = Sent<SupplierChoice & Pick<Supplier, 'supplierName'>>
  const reply = await diraServices.postEncode<Sent<OptionListPage<Option>>>(
    '/admin/inner/supplier/supplierSelectJSON.ac',
    { page, searchKey, showDisable: activeOnly ? 1 : 0 },
  )
  const rows = (unlessRefused(reply).optionList ?? []).map((option): SupplierChoice => ({
    ...option,
    id: option.id ?? 0,
    text: option.text ?? option.supplierName ?? '',
    discount: discountOf(option.discount),
  }))
  return { rows, total: reply.totalPage ?? 0 }
}

export const keywordQuery = (keyword: string) => ({
  supplierName: keyword,
  supplierNamePy: keyword,
  cellphone: keyword,
})

export type SupplierSort = SortChoice<'showOrder' | 'supplierName' | 'balance'>

/** `records` counts the suppliers on all pages. */
export async function getSuppliers(
  page: number,
  { keyword, sidx, sord }: Partial<SupplierSort> & { keyword: string },
) {
  const reply = await diraServices.postEncode<RowsPage<Sent<Supplier>> & { records?: number }>(
    '/admin/inner/supplier/supplierListJSON.ac',
    { page, ...keywordQuery(keyword), sortField: sidx, sortType: sord },
  )
  return { ...pageOf(unlessRefused(reply), toSupplier), records: reply.records }
}

/** Writes the record and, where one is given, his opening debt. */
export async function saveSupplier(
  supplier: SupplierVO,
  ticket: SaveTicket,
  debt?: OpeningDebt,
): Promise<Supplier> {
  const request = diraServices.postEncode<Envelope & RecordReply>(
    '/admin/inner/supplier/supplierBaseInfoSave.ac',
    {
      supplierVO: JSON.stringify(supplier),
      ...(debt && { ...debt, initDebtTime: preciseBeijingTime(debt.initDebtTime) }),
    },
    { ticket },
  )
  const reply = await changingSuppliers(request)
  accepted(reply, '保存失败！')
  return toSupplier({ ...supplier, ...reply.objSupplier })
}

/** Gives the number of suppliers created. */
export async function createSuppliers(suppliers: SupplierVO[], ticket: SaveTicket) {
  const request = diraServices.postEncode<Envelope<number>>(
    '/admin/inner/supplier/supplierBaseInfoListSave.ac',
    { supplierList: JSON.stringify(suppliers) },
    { ticket },
  )
  // Whatever the back end gives as the reason, the user is told the same.
  const reply = { ...(await changingSuppliers(request)), content: undefined }
  return accepted(reply, '导入失败, 相同名称联系人不可导入')
}

/** False when he has business records, which keep him. */
export async function deleteSupplier(id: number): Promise<boolean> {
  const path = '/admin/inner/supplier/supplierDelete.ac'
  const request = diraServices.post<Envelope>(path, undefined, { params: { id } })
  return (await changingSuppliers(request)).statusCode === StatusCode.success
}

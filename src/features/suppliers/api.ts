import type { OpeningDebt } from '@/domain/ledger/types'
import type { SortChoice } from '@/foundation/core/collections/sortChoice'
import {
  accepted,
  diraServices,
  type Envelope,
  givenFields,
  type OptionListPage,
  pageOf,
  RequestError,
  type RowsPage,
  type SaveTicket,
  StatusCode,
  unlessRefused,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { preciseBeijingTime } from '@/foundation/core/time/dates'
import { markStale } from '@/foundation/platform'
import type { Supplier, SupplierChoice, SupplierVO } from './types'

/** Runs a request that may have changed suppliers, even when its answer is lost. */
async function changingSuppliers<Reply>(request: Promise<Reply>) {
  try {
    return await request
  } finally {
    markStale('suppliers')
  }
}

/** A number may arrive as such, and a missing balance is 0. */
function toSupplier(id: number, { cellphone, phone, ...sent }: Sent<SupplierVO>): Supplier {
  const supplier = filled<Supplier>({ id, supplierName: '', balance: 0 }, sent)
  if (sent.discount != null) supplier.discount = discountOf(sent.discount)
  if (cellphone != null) supplier.cellphone = String(cellphone)
  if (phone != null) supplier.phone = String(phone)
  return supplier
}

/** An order pays the full price unless the back end says otherwise. Unlike a client's, 0 counts. */
const discountOf = (sent?: number | string | null) =>
  sent == null || sent === '' ? 100 : Number(sent)

export const toSupplierChoice = ({
  id,
  supplierName,
  discount,
}: Pick<Supplier, 'id' | 'supplierName' | 'discount'>): SupplierChoice => ({
  id,
  text: supplierName,
  discount: discountOf(discount),
})

interface RecordReply {
  objSupplier: Supplier
}

/** Nothing for one who has been deleted. */
export async function findSupplier(id: number): Promise<Supplier | undefined> {
  const path = '/admin/inner/supplier/supplierGet.ac'
  const { objSupplier } = unlessRefused(
    await diraServices.post<RecordReply>(path, undefined, { params: { id } }),
  )
  return objSupplier ? toSupplier(id, objSupplier) : undefined
}

export async function getSupplier(id: number): Promise<Supplier> {
  const supplier = await findSupplier(id)
  if (!supplier) throw new RequestError('refused', { message: '供应商不存在或已被删除' })
  return supplier
}

/** What the shop owes him, for whoever writes an order: it needs no right to see his ledger. */
export async function getSupplierBalance(supplierId?: number): Promise<number> {
  if (!supplierId) return 0
  const reply = await diraServices.post<{ banlance: number }>(
    '/admin/inner/finance/banlance/getBanlanceSupplierFromPurchase.ac',
    undefined,
    { params: { supplierId } },
  )
  return unlessRefused(reply).banlance ?? 0
}

/** The picker's page. `activeOnly` leaves the disabled ones out. */
export async function searchSuppliers(page: number, searchKey: string, activeOnly: boolean) {
  type Option = SupplierChoice & Pick<Supplier, 'supplierName'>
  const reply = await diraServices.postEncode<OptionListPage<Option>>(
    '/admin/inner/supplier/supplierSelectJSON.ac',
    { page, searchKey, showDisable: activeOnly ? 1 : 0 },
  )
  return pageOf(unlessRefused(reply), ({ id, text, supplierName, discount, ...option }) =>
    id == null
      ? []
      : { ...option, id, text: text ?? supplierName ?? '', discount: discountOf(discount) },
  )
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
  const reply = await diraServices.postEncode<RowsPage<Supplier>>(
    '/admin/inner/supplier/supplierListJSON.ac',
    { page, ...keywordQuery(keyword), ...givenFields({ sortField: sidx, sortType: sord }) },
  )
  return pageOf(unlessRefused(reply), (row) => (row.id == null ? [] : toSupplier(row.id, row)))
}

/**
 * Writes the record and, where one is given, his opening debt. Gives him as he is now, or nothing for
 * a new one whose id the reply does not tell.
 */
export async function saveSupplier(
  supplier: SupplierVO,
  ticket: SaveTicket,
  debt?: OpeningDebt,
): Promise<Supplier | undefined> {
  const request = diraServices.postEncode<Envelope & RecordReply>(
    '/admin/inner/supplier/supplierBaseInfoSave.ac',
    {
      supplierVO: JSON.stringify(supplier),
      ...(debt && { ...debt, initDebtTime: preciseBeijingTime(debt.initDebtTime) }),
    },
    // An opening debt changes his balance, which is in his record.
    { ticket, entered: debt && { id: supplier.id, ...debt } },
  )
  const reply = await changingSuppliers(request)
  accepted(reply, '保存失败！')
  const id = reply.objSupplier?.id ?? supplier.id
  return id ? toSupplier(id, { ...supplier, ...reply.objSupplier }) : undefined
}

/** Gives the number of suppliers created. */
export async function createSuppliers(
  suppliers: SupplierVO[],
  ticket: SaveTicket,
): Promise<number> {
  const request = diraServices.postEncode<Envelope<number>>(
    '/admin/inner/supplier/supplierBaseInfoListSave.ac',
    { supplierList: JSON.stringify(suppliers) },
    { ticket },
  )
  // Whatever the back end gives as the reason, the user is told the same.
  const reply = { ...(await changingSuppliers(request)), content: undefined }
  return accepted(reply, '导入失败, 相同名称联系人不可导入') ?? suppliers.length
}

/** False when he has business records, which keep him. */
export async function deleteSupplier(id: number): Promise<boolean> {
  const path = '/admin/inner/supplier/supplierDelete.ac'
  const request = diraServices.post<Envelope>(path, undefined, { params: { id } })
  return (await changingSuppliers(request)).statusCode === StatusCode.success
}

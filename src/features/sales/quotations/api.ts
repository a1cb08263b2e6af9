/*
 * Reads, saves and deletes quotations and reads the template for exporting them. Replies may lack
 * fields, so they are filled from blank values before they leave here, and screens can use text
 * and numbers without checking each one. A missing client becomes undefined. Most failures reach
 * the caller, but noting an export swallows its own.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  pageOf,
  RequestError,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type {
  ExportTemplate,
  ListedQuotation,
  Quotation,
  QuotationLine,
  SentQuotation,
  TemplateField,
} from './types'

const ROOT = '/admin/inner/priceorder'

const BLANK = { id: 0, priceOrderSn: '', clientName: '', remark: '' }

/** The stand-in for "nobody" is an empty text. */
const toListed = (sent: Sent<ListedQuotation>) => {
  const row = filled<ListedQuotation>(BLANK, sent)
  // Both an empty text and 0 become undefined, so a caller tests for one value only.
  return { ...row, clientId: row.clientId || undefined }
}

export async function getQuotations(searchKey: string, pageNo: number) {
  const reply = await diraServices.post<RowsPage<ListedQuotation>>(`${ROOT}/queryList.ac`, {
    searchKey,
    pageNo,
  })
  return pageOf(unlessRefused(reply), toListed)
}

const BLANK_LINE = {
  id: 0,
  goodsSn: '',
  goodsId: 0,
  spuId: 0,
  name: '',
  spuPropertyValue: '',
  quantity: 0,
  price: 0,
  unitId: 0,
  unit: '',
  imgUrl: '',
  spuImgUrl: '',
}

/** With `stock` each line also says what there is in that warehouse, or without its id in all. */
export async function getQuotation(
  id: number,
  stock?: { storehouseId?: number },
): Promise<Quotation> {
  // Without stock no params are sent at all, while an empty object still sends the flag.
  const params = stock && { showGoodsStoreFlag: true, ...stock }
  const reply = await diraServices.get<Envelope<Quotation>>(`${ROOT}/queryById/${id}.ac`, {
    params,
  })
  const sent = accepted(reply, '报价单详情获取失败')
  // An accepted reply can still come without data, and there is no quotation to show then.
  if (!sent) throw new RequestError('badReply')
  // The lines are split off because they have their own blank values and the header is filled
  // without them.
  const { responsePriceOrderDts, ...header } = sent
  return {
    ...filled<Omit<Quotation, 'responsePriceOrderDts'>>({ ...BLANK, currencySymbol: '' }, header),
    clientId: header.clientId || undefined,
    currencySymbol: String(header.currencySymbol ?? ''),
    responsePriceOrderDts: (responsePriceOrderDts ?? []).map((line) => {
      const whole = filled<QuotationLine>(BLANK_LINE, line)
      // A unit id that arrives as text becomes a number, and one that can't be read as a number
      // becomes 0.
      return { ...whole, unitId: Number(whole.unitId) || 0 }
    }),
  }
}

/** Gives the quotation's id. */
export async function saveQuotation(sent: SentQuotation, ticket: SaveTicket) {
  const path = `${ROOT}/saveOrUpdate.ac`
  // A null id is turned into undefined, so callers meet one kind of absence.
  return accepted(await diraServices.post<Envelope<number>>(path, sent, { ticket })) ?? undefined
}

export async function deleteQuotation(priceOrderSn: string): Promise<void> {
  // Without a number the list is sent empty, not with an empty text in it.
  const sns = priceOrderSn ? [priceOrderSn] : []
  accepted(await diraServices.delete<Envelope>(`${ROOT}/deleteByPriceOrderSns.ac`, sns))
}

/**
 * A group that is missing or null becomes an empty list.
 */
const toFields = (sent?: Sent<TemplateField>[] | null) =>
  (sent ?? []).map((field) => filled<TemplateField>({ val: '', text: '', checked: false }, field))

export async function getExportTemplate(id: number | undefined): Promise<ExportTemplate> {
  const reply = await diraServices.post<Envelope<ExportTemplate>>(
    '/admin/inner/priceordertemplate/queryById.ac',
    { id },
  )
  // A template without any configuration still gives all three groups, each of them empty.
  const { client, other, goods } = accepted(reply, '模板详情获取失败')?.fieldConfig ?? {}
  return {
    fieldConfig: { client: toFields(client), other: toFields(other), goods: toFields(goods) },
  }
}

/** Notes the time of the export. Whatever becomes of that, the user has her file. */
export async function updateFinallyExportInfo(priceOrderSn: string): Promise<void> {
  const address = `${ServerConfig.webServer}${ROOT}/updateFinallyExportInfo.ac`
  // The promise resolves even when the request fails, so awaiting it can't break an export.
  await diraServices
    .fullPathHttpPut(address, { params: { priceOrderSn }, ignoreError: true })
    .catch(() => undefined)
}

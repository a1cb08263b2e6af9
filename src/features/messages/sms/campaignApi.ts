/*
 * Wraps the requests behind a campaign: finding recipients, sending, and reading the bills, the
 * planned sends and the details of a batch. Client lists are asked of `diraServices`, everything
 * about messages of the `post` and `postEncode` from `smsServer`. Replies are unwrapped here, and
 * bill and plan rows go through `filled` with a base of empty texts, so callers work with plain
 * pages and lists.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  objectOf,
  pageOf,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { allPages } from '@/foundation/core/http/allPages'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { phoneNumber } from '@/foundation/core/text/phoneNumbers'
import type { ClientRowReply } from '@/features/clients/types'
import type { Campaign, ChosenClient, SmsBill, SmsBillCount, SmsBillDetail, SmsPlan } from './types'
import { post, postEncode } from './smsServer'

// Campaigns and what became of them

const toClient = ({ id, clientId, clientName, ...sent }: Sent<ClientRowReply>): ChosenClient => ({
  id: id ?? clientId ?? undefined,
  clientName: clientName ?? '',
  cellphone: phoneNumber(sent.cellphone ?? '', sent.phoneDesensitizeFlag),
})

export interface RecipientQuery {
  clientName: string
  /**
   * The empty text stands for no choice. For `isShopMember` that differs from 0, which asks for
   * those who are not members.
   */
  clientItem: number | ''
  isShopMember: number | ''
}

export async function getClientPage(page: number, query: RecipientQuery) {
  // The query is spread first, so the page, the size of 15 and the status win over fields of the
  // same name.
  const reply = await diraServices.postEncode<RowsPage<ClientRowReply>>(
    '/admin/inner/client/clientListConfigPageSizeJSON.ac',
    { ...query, page, maxPageSize: 15, status: 1 },
  )
  return pageOf(unlessRefused(reply), toClient)
}

export async function getClientsOfItems(clientItemIds: number[]): Promise<ChosenClient[]> {
  const reply = await diraServices.post<Envelope<{ clients: ClientRowReply[] }>>(
    '/admin/inner/client/getClientByClientItems.ac',
    { clientItemIds },
  )
  // A reply without an object or without clients counts as nobody found and gives an empty list.
  return (objectOf(reply)?.clients ?? []).map(toClient)
}

/** The numbers that had a message within so many days. */
export const getRecentPhones = (dayNum: number): Promise<string[]> =>
  allPages(async (page) => {
    // The total lies beside the object in this reply, not inside it, hence the widened envelope.
    type Recent = Envelope<{ list: { targetCellphone: string }[] }> & { total: number }
    const path = '/push/mss/sms/zel/getRecentSmClientPhone.ac'
    const reply = await post<Recent>(path, undefined, { params: { page, dayNum } })
    // A row without a number becomes an empty text and is not dropped, so the count of rows still
    // matches what the service sent. Without a list the page is empty.
    const rows = reply.object?.list?.map(({ targetCellphone }) => targetCellphone ?? '') ?? []
    return { rows, total: reply.total ?? 0 }
  })

/**
 * Gives nothing back: a caller learns of a failure only by the promise rejecting.
 */
export async function batchSendSms(campaign: Campaign, ticket: SaveTicket): Promise<void> {
  accepted(
    await post<Envelope>('/push/mss/sms/v2/zel/batchSendSms.ac', campaign, { ticket }),
    '发送失败',
  )
}

/** The ends are ISO texts until the user picks them, and then milliseconds. */
export interface BillQuery {
  templateName: string
  moduleId?: number | ''
  categoryId?: number | ''
  beginTime: string | number
  endTime: string | number
  clientItem?: number | ''
  clientId?: number | ''
  sendState?: number | ''
}

/**
 * Zero counts as given. A plain truth test would take a `sendState` of 0 for no filter.
 */
const isGiven = (value: unknown) => value !== undefined && value !== ''

export async function getSmsSendBillCount(
  period: Pick<BillQuery, 'beginTime' | 'endTime'>,
): Promise<SmsBillCount> {
  // The empty fields come after the period, so a caller who passes a whole `BillQuery` still gets
  // the count for the period alone: its other filters are overwritten.
  const { object } = await post<Envelope<SmsBillCount>>(
    '/push/mss/sms/v2/zel/getSmsSendBillCount.ac',
    {
      ...period,
      categoryId: '',
      clientId: '',
      clientItem: '',
      moduleId: '',
      nd: '',
      sendState: '',
      sidx: '',
      targetCellphone: '',
      templateName: '',
    },
  )
  return filled<SmsBillCount>({}, object)
}

export async function getSmsBill(page: number, query: BillQuery) {
  // Only these three filters switch to the search path. A template name, module or category alone
  // stays with the plain list, though both paths get the same body.
  const isSearch = [query.clientItem, query.sendState, query.clientId].some(isGiven)
  const path = isSearch
    ? '/push/mss/sms/v2/zel/getSmsBillForSearch.ac'
    : '/push/mss/sms/v2/zel/getSmsBill.ac'
  // The page travels in the request's params, apart from the filters in the body.
  const reply = await post<Envelope<RowsPage<SmsBill>>>(path, query, { params: { page } })
  return pageOf(objectOf(reply), (row) =>
    filled<SmsBill>({ templateName: '', templateContent: '' }, row),
  )
}

export async function getSchedulePlan(page: number, query: BillQuery) {
  const path = '/push/mss/sms/v2/zel/getSchedulePlan.ac'
  const reply = await post<Envelope<RowsPage<SmsPlan>>>(path, query, { params: { page } })
  return pageOf(objectOf(reply), (row) =>
    filled<SmsPlan>({ templateName: '', templateContent: '' }, row),
  )
}

export async function cancelSchedulePlan(id: number): Promise<string> {
  // The refusal check comes before the text is read, so the content is returned as a success
  // message only after `accepted` has let the reply through.
  const reply = await post<Envelope>('/push/mss/sms/v2/zel/cancelSchedulePlan.ac', { id })
  accepted(reply, '取消失败')
  return reply.content || '取消成功'
}

/** `state` is 1 for what has arrived, 0 for what has not, and empty for both. */
export async function getSmsBillDetail(page: number, batchId: number, state: number | '') {
  const path = '/push/mss/sms/zel/getSmsBillDetail.ac'
  // Unlike the bill lists, this request carries the page among the encoded fields.
  const reply = await postEncode<Envelope<RowsPage<SmsBillDetail>>>(path, { batchId, state, page })
  return pageOf(objectOf(reply), (row) =>
    filled<SmsBillDetail>(
      { targetName: '', targetCellphone: '', content: '', failReason: '' },
      row,
    ),
  )
}

/*
 * Fetches the clients to choose from for a text message, one page at a time, and the phone numbers
 * that were texted in recent days, gathered over all pages. Both requests turn loose reply rows
 * into plain values, filling gaps and dropping rows that are of no use. The picker's controller
 * calls the first for its list and the second to rule clients out.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  pageOf,
  type RowsPage,
  unlessRefused,
} from '@/foundation/core/http'
import { allPages } from '@/foundation/core/http/allPages'
import { isStopped } from '@/foundation/core/numbers/flags'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { phoneNumber } from '@/foundation/core/text/phoneNumbers'
import type { SmsClient, ClientRowReply } from '../types'

const PAGE_SIZE = 500

interface SmsClientQuery {
  searchKey: string
  /** Empty for all. */
  clientItem: number | ''
  area: string
}

/**
 * The one search text goes out in three fields, so it can be a name or a number.
 */
export async function getSmsClients(page: number, query: SmsClientQuery) {
  const { searchKey, clientItem, area } = query
  const reply = await diraServices.postEncode<RowsPage<ClientRowReply>>(
    '/admin/inner/client/clientListConfigPageSizeJSON.ac',
    {
      maxPageSize: PAGE_SIZE,
      page,
      clientItem,
      area,
      clientName: searchKey,
      cellphone: searchKey,
      clientNamePy: searchKey,
    },
  )
  // A stopped client maps to an empty list, so a page can yield fewer clients than the 500 asked
  // for.
  return pageOf(unlessRefused(reply), (row): SmsClient[] => {
    // Each message costs money.
    if (isStopped(row)) return []
    // A row with neither id gets 0, which the controller's check then treats as a client who
    // cannot be texted.
    const { id, clientId, clientName } = row
    const cellphone = phoneNumber(row.cellphone ?? '', row.phoneDesensitizeFlag)
    return [{ id: id ?? clientId ?? 0, clientName: clientName ?? '', cellphone }]
  })
}

/** The numbers that had a text message in the last days, of all pages. */
export const getRecentSmClientPhone = (dayNum: number): Promise<string[]> =>
  allPages(async (page) => {
    type Recent = { list: { targetCellphone: string }[] }
    const reply = await diraServices.fullPathPostEncode<Envelope<Recent> & { total: number }>(
      `${ServerConfig.cloudServer}/push/mss/sms/zel/getRecentSmClientPhone.ac`,
      { dayNum, page },
    )
    const list = accepted(reply)?.list ?? []
    // A null number becomes an empty list, which flatMap drops.
    return {
      rows: list.flatMap(({ targetCellphone }) => targetCellphone ?? []),
      total: reply.total ?? 0,
    }
  })

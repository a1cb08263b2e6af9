import {
  accepted,
  diraServices,
  type Envelope,
  type SaveTicket,
  listOf,
  sendRequest,
} from '@/foundation/core/http'
import { type Arrived, filled, type Sent } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { getDayBegin, getDayEnd, toDayjs } from '@/foundation/core/time/dates'
import { zonedTime } from '../../charts/api'

export interface PassengerCounter {
  id?: number
  imei: string
  shopName: string
}

const PATH = '/admin/inner/passengercounter'

export async function getCounters(page?: number): Promise<PassengerCounter[]> {
  const reply = await diraServices.postEncode<PassengerCounter[]>(
    `${PATH}/passengerCounterListJSON.ac`,
    page ? { page } : {},
  )
  return listOf(reply).map((sent) => filled<PassengerCounter>({ imei: '', shopName: '' }, sent))
}

const ask = async <Payload>(name: string, counterId: number) =>
  accepted(
    await diraServices.post<Envelope<Payload>>(`${PATH}/${name}.ac`, undefined, {
      params: { counterId },
    }),
  )

export interface Flow {
  todayPassengerCount?: number
  todayPassengerUnitPrice?: number
  last7DaysPassengerCount?: number
  last7DaysPassengerUnitPrice?: number
}

export const getFlow = async (counterId: number) =>
  filled<Flow>({}, await ask<Flow>('getPassengerFlowInfo', counterId))

export interface Counted {
  passengerSumCnt?: number
  guestUnitPrice?: number
  passengerTransferRate?: number
}

/** Both series of a chart: the present one, and that of a week before. */
export async function getCounts(counterId: number, isByHour: boolean) {
  type Reply = Record<'today' | 'thisWeek' | 'lastWeek', Counted[]>
  const name = isByHour ? 'passengerCountByHour' : 'passengerCountFromLastWeekByDay'
  const { today, thisWeek, lastWeek } = (await ask<Reply>(name, counterId)) ?? {}
  const toCounted = (sent: Sent<Counted>) => filled<Counted>({}, sent)
  return {
    current: ((isByHour ? today : thisWeek) ?? []).map(toCounted),
    before: (lastWeek ?? []).map(toCounted),
  }
}

export interface PassengerRecord {
  createTime?: number
  passengerCnt?: number
}

/** Of one day. The service stands beside the web server, and learns nothing of the user. */
export async function getRecords(page: number, imei: string, day: number) {
  const server = ServerConfig.currentServer.replace(/web./, '')
  const [begin, end] = [getDayBegin(day), toDayjs(getDayEnd(day)).millisecond(0).valueOf()]
  // Its times go into the address as they stand.
  const query = `imei=${encodeURIComponent(imei)}&startTime=${zonedTime(begin)}&endTime=${zonedTime(end)}`
  const records = await sendRequest<Arrived<PassengerRecord[]>>({
    method: 'GET',
    address: `${server}/passengerstatistics/getPassengerStatisticsDataByMi.ac?${query}&page=${page}`,
    timeout: ServerConfig.httpTimeout,
    withoutSession: true,
  })
  const rows = listOf(records).map((sent) => filled<PassengerRecord>({}, sent))
  // It does not say how many pages there are: an empty one was the last.
  return { rows, total: rows.length > 0 ? page + 1 : page }
}

export const saveCounter = async (counter: Partial<PassengerCounter>, ticket: SaveTicket) =>
  accepted(
    await diraServices.post<Envelope>(`${PATH}/passengerCounterSaveOrUpdate.ac`, counter, {
      ticket,
    }),
  )

export const deleteCounter = async (id: number, ticket: SaveTicket) =>
  accepted(
    await diraServices.post<Envelope>(`${PATH}/passengerCounterDelete.ac`, { id }, { ticket }),
  )

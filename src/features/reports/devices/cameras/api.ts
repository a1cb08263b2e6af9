import {
  accepted,
  type CloudResult,
  diraServices,
  type Envelope,
  RequestError,
  type SaveTicket,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { isRecord } from '@/foundation/core/keyValueStore'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { getDayBeginStr } from '@/foundation/core/time/dates'
import type { Camera, Channel, HourlyCount } from './types'

const SUCCESS = 200

interface Options {
  ignoreError?: boolean
  params?: object
  ticket?: SaveTicket
}

/** The cameras' service has a code of its own for success, and two places for its reason. */
async function ask<Payload>(name: string, body?: object, options?: Options) {
  const address = `${ServerConfig.cloudServer}/ths/zel/vms/${name}.ac`
  const reply = await diraServices.fullPathHttpPost<CloudResult<Payload>>(address, body, options)
  const { resultCode, resultMessage, resultObject, content } = reply
  if (resultCode === SUCCESS) return resultObject ?? undefined
  const inside = isRecord(resultObject) && typeof resultObject.msg === 'string' && resultObject.msg
  throw new RequestError('refused', { message: resultMessage || inside || content || undefined })
}

export async function getCameras(): Promise<Camera[]> {
  const cameras = (await ask<Camera[]>('getDeviceList', undefined, { ignoreError: true })) ?? []
  return cameras.map((sent) => filled<Camera>({ deviceName: '', serialNo: '' }, sent))
}

export async function getChannels(): Promise<Channel[]> {
  const reply = await ask<{ data: Channel[] }>('getChannelList')
  return (reply?.data ?? []).map(({ deviceSerial, channelName }) => ({
    deviceSerial: deviceSerial ?? '',
    channelName: channelName ?? '',
  }))
}

export const saveCamera = (
  action: 'addDevice' | 'updateDevice',
  camera: { deviceName: string; serialNo: string; validateCode?: string },
  ticket: SaveTicket,
) => ask(action, camera, { ticket })

export const deleteCamera = ({ serialNo, id }: Camera, ticket: SaveTicket) =>
  ask('deleteDevice', { serialNo, id }, { ticket })

/** A picture that the camera reads with its lens, as base64. */
export async function getWifiCode(ssid: string, ssPassword: string) {
  const picture: unknown = await ask<string>('getQrCode', { ssid, ssPassword })
  return typeof picture === 'string' ? picture : undefined
}

export const getPlayerKeys = () =>
  ask<{ appKey: string; accessToken: string }>('getVmsInfo', undefined, { ignoreError: true })

const inOrder = (rows: HourlyCount[]) => [...rows].sort((a, b) => a.index - b.index)

export async function getVisitorsByHour(serialNo: string, date: number): Promise<HourlyCount[]> {
  type Row = { index: number; passengerSumCnt: number }
  const options = { params: { serialNo, date }, ignoreError: true }
  const reply = await ask<{ data: Row[] }>('hourly', undefined, options)
  return inOrder(
    (reply?.data ?? []).map((row) => ({
      index: row.index ?? 0,
      value: Number(row.passengerSumCnt ?? 0),
    })),
  )
}

export async function getSalesByHour(day: number): Promise<HourlyCount[]> {
  const reply = await diraServices.get<Envelope<{ index: number; ordersSum: number }[]>>(
    '/admin/inner/sale/getHourlyWholesaleOrders.ac',
    { params: { createTimeBegin: getDayBeginStr(day) } },
  )
  return inOrder(
    (accepted(reply) ?? []).map((row) => ({
      index: row.index ?? 0,
      value: Number(row.ordersSum ?? 0),
    })),
  )
}

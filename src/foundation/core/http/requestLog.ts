/*
 * Sends a record of a slow or failed request to the log server, packed into the query of a single
 * GET that nobody waits for. Both exported functions end in sendRecord, which decides whether
 * anything leaves the device and passes the address through loggedAddress.
 */
import { AppContext } from '../appContext'
import { withoutPayCodes } from '../codes/barcodes'
import { device } from '../device'
import { logServer } from '../domains'
import { isRecord } from '../keyValueStore'
import { ServerConfig } from '../serverConfig'
import { isOwnServer } from './httpClient'
import type { RequestError } from './requestError'

const SLOW_MS = 5000
const SMS_CODE = /([?&]smsCode=)[^&]*/

/** An address as a log may have it. The query of an outside one may hold that service's key. */
export const loggedAddress = (address: string) =>
  isOwnServer(address) ? address.replace(SMS_CODE, '$1') : address.replace(/\?.*/s, '')

function sendRecord(
  address: string,
  responseTime: number,
  status: number,
  body: unknown,
  data?: string,
) {
  // Browsers stay silent, and so does a server with "dev." in its address.
  if (!logServer || !device.isPhone || ServerConfig.currentServer.includes('dev.')) return
  const fields = {
    app: 'appVQJson',
    status,
    url: loggedAddress(address),
    data,
    statusCode: isRecord(body) ? (body.statusCode ?? '') : undefined,
    version: ServerConfig.innerAppVersion,
    device: device.description,
    androidChannel: device.platform === 'android' ? ServerConfig.androidChannel : undefined,
    cid: AppContext.mainUserInfo?.cid,
    userId: AppContext.mainUserConfig?.userId,
    responseTime,
  }
  // Undefined fields have to go before String() would turn them into the text "undefined".
  // Encoding comes last, as withoutPayCodes has to see the plain text.
  const query = Object.entries(fields)
    .filter(([, value]) => value !== undefined)
    .map(([name, value]) => `&${name}=${encodeURIComponent(withoutPayCodes(String(value)))}`)
    .join('')
  const track = `${logServer}/logstores/error_report_log/track?APIVersion=0.6.0${query}`
  fetch(track, { credentials: 'omit', mode: 'no-cors' }).catch(() => undefined)
}

/**
 * A reply after exactly 5000 ms is not yet slow.
 */
export function logSuccess(address: string, responseTime: number, body: unknown): void {
  if (responseTime > SLOW_MS) sendRecord(address, responseTime, 200, body)
}

/**
 * Without a body JSON.stringify gives undefined, so the record has no data field.
 */
export function logError(address: string, responseTime: number, error: RequestError): void {
  sendRecord(address, responseTime, error.status, error.body, JSON.stringify(error.body))
}

import { AppContext } from '../appContext'
import { withoutPayCodes } from '../codes/barcodes'
import { device } from '../device'
import { logServer } from '../domains'
import { diraServices } from '../http'
import { isDevelopment, ServerConfig } from '../serverConfig'
import { umengOnEventWithLabel, umengOnEventWithParameters } from './analytics'
import { dateFormat } from '../time/dates'

// Logging shows nothing, holds nothing up and carries no session. A record that fails is dropped.

const CHANNELS = {
  android: 'android-tavrelVQ',
  ios: 'IOS-tavrelVQ',
  harmony: 'harmony-tavrelVQ',
  browser: 'app-tavrelVQ',
}

/** The way by which this copy of the app was distributed. */
export function getChannel(): string {
  return (device.platform === 'android' && ServerConfig.androidChannel) || CHANNELS[device.platform]
}

function pairsOf(fields: object, write: (text: string) => string = String): string {
  return Object.entries(fields)
    .filter(([, value]) => value !== undefined)
    .map(([name, value]) => `&${name}=${write(String(value))}`)
    .join('')
}

/** Sends one usage record. An editor that traces a run numbers its records with `stepCount`. */
export function setAliLog(topic: string, log = '', { stepCount = 0 } = {}): void {
  if (!logServer) return
  const record = {
    client: 'divivo',
    agent: device.platform === 'android' ? 'android' : 'ios',
    appVersion: ServerConfig.innerAppVersion,
    topic,
    channel: getChannel(),
    stepCount: stepCount || undefined,
    userid: AppContext.mainUserConfig?.userId,
    cid: AppContext.mainUserConfig?.cid,
    log,
  }
  const track = `${logServer}/logstores/log_store_tracking/track?APIVersion=0.6.0`
  const address = track + pairsOf(record, encodeText)
  fetch(address, { credentials: 'omit', mode: 'no-cors' }).catch(() => undefined)
}

/** Half an emoji, as a cut name may end in, would make `encodeURIComponent` throw. */
function encodeText(text: string): string {
  return encodeURIComponent(withoutPayCodes(text).replace(/[\ud800-\udfff]/gu, '?'))
}

export function setAliLogByParams(topic: string, message = '', parameters: object = {}): void {
  if (device.isPhone && !isDevelopment()) setAliLog(topic, message + pairsOf(parameters))
}

/** Who has taken a press of the back button. */
export function logBackPress(taker: string): void {
  setAliLog(`register_back_btn_${dateFormat(Date.now(), 'yyyy-MM-dd hh:mm:ss')}`, taker)
}

/** A tracking point of a screen: one usage record and one analytics event. */
export function setLog(state: string | undefined, eventId: string, detail: string | object = '') {
  if (typeof detail === 'string') {
    setAliLog(state ?? '', eventId + pairsOf({ label: detail || undefined }))
    umengOnEventWithLabel(eventId, detail)
  } else {
    setAliLog(state ?? '', eventId + pairsOf(detail))
    umengOnEventWithParameters(eventId, detail)
  }
}

/** A tap that leaves the app for a marketplace's link. */
export const setTaoBaoLog = (link: string, eventId: string, label: string) =>
  setLog('taobao', eventId, { label, link })

/** One word under the tracking address of activities. Before sign-in nothing is sent. */
export function logPath(word: string, topic = 'activity'): void {
  if (AppContext.mainUserConfig) setAliLog(topic, word)
}

/** Tells the company's own back end that a function was used. */
export function addFuncLog(funId: string, description: string, source = ''): void {
  const shortened = source.replace(/harmony/g, 'hm').replace(/Harmony/g, 'Hm')
  const record = { funId, description, source: shortened }
  diraServices
    .post('/admin/system/funlog/funLogInsert.ac', record, { ignoreError: true })
    .catch(() => undefined)
}

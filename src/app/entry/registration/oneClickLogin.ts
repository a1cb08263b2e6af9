import { AppContext } from '@/foundation/core/appContext'
import { device } from '@/foundation/core/device'
import { isRecord } from '@/foundation/core/keyValueStore'
import { parseJson } from '@/foundation/core/text/texts'
import { type OneClickLoginPlugin, pluginProxy, quietly } from '@/foundation/plugins'

export const CarrierCode = {
  initialised: 8000,
  preLoggedIn: 7000,
  authorised: 6000,
  notAuthorised: 6001,
  noMobileData: 2016,
} as const

const PRE_LOGIN_TIMEOUT_MS = 4000

/** The carrier's service, where this phone can use it. */
export const oneClickService = () =>
  ['android', 'ios'].includes(device.platform) ? pluginProxy.oneClickLogin : undefined

/** The service answers JSON texts. */
export function readAnswer(text = ''): { code?: unknown; content?: unknown } {
  const answer = parseJson(text)
  return isRecord(answer) ? answer : {}
}

let isInitialised: boolean | undefined

async function isUsable(service: OneClickLoginPlugin): Promise<boolean> {
  // On iOS the service is initialised once a run.
  if (device.platform === 'android' || isInitialised === undefined) {
    isInitialised = readAnswer(await quietly(service.init())).code === CarrierCode.initialised
  }
  if (!isInitialised || parseJson(await service.isInitSuccess()) !== true) return false
  return readAnswer(await service.preLogin(PRE_LOGIN_TIMEOUT_MS)).code === CarrierCode.preLoggedIn
}

/** Finds out whether the carrier can vouch for this phone's number. */
export async function oneClickLoginInit(): Promise<boolean> {
  const service = oneClickService()
  AppContext.oneClickLoginFlag = Boolean(service && (await quietly(isUsable(service))))
  return AppContext.oneClickLoginFlag
}

import { AppContext } from '@/foundation/core/appContext'
import {
  getAllUserConfig,
  userConfigRecord,
  userConfigText,
} from '@/foundation/core/commonDataInterface'
import { DefaultPayments } from '@/foundation/core/constants/payments'
import { device } from '@/foundation/core/device'
import { unlessFailed } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { isPosDevice } from '@/foundation/plugins/deviceFacts'
import { applyGestureLock } from './gesture/lockStore'
import { getReceiptQrCodeText, isBarpayOpen } from './api'

export async function getUserConfigs(): Promise<void> {
  ServerConfig.userConfigData = await getAllUserConfig()
  ServerConfig.businessConfigValue = userConfigRecord('businessConfig')
  AppContext.clientDetailState =
    userConfigText('newClientDetail') === '1'
      ? 'eventmenu.newClientDetail'
      : 'eventmenu.clientDetail'
  // Everybody shares the demonstration's settings, and a lock in them would be another visitor's.
  if (!AppContext.isExperience) await applyGestureLock(userConfigRecord('gestureLockObj'))
}

export async function getPayConfigs(): Promise<void> {
  AppContext.isScanPayOpen = await isBarpayOpen()
  // Whoever shows the code asks for it again where it is missing.
  const code = AppContext.isScanPayOpen && (await unlessFailed(getReceiptQrCodeText()))
  AppContext.scanPayQRCodeText = code || ''
}

/** The user's choice among `DefaultPayments`, or cash where the company or the device lacks it. */
export function getDefaultPayment(): 'Last' | 'Scan' | 'Cash' | 'Pos' {
  const { businessConfigValue, commonConfig } = ServerConfig
  const isPossible = {
    Last: true,
    Scan: AppContext.isScanPayOpen,
    Cash: true,
    Pos: isPosDevice(commonConfig.posDevice),
  }
  const choice = Number(businessConfigValue.defaultPaymentAPP || 1)
  const chosen = DefaultPayments.find(({ value }) => value === choice)
  return chosen && isPossible[chosen.as] ? chosen.as : 'Cash'
}

/** On iOS a numeric field would refuse Chinese input altogether. */
export function getSelectGoodInputType(): 'tel' | 'search' {
  const prefersDigits = Number(ServerConfig.businessConfigValue.defaultKeyBoard) === 2
  return prefersDigits && device.platform !== 'ios' ? 'tel' : 'search'
}

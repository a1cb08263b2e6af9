import { localStorageByAccount, userKey } from '@/foundation/core/accountStore'
import { ConfigDevice, saveOrUpdateUserConfig } from '@/foundation/core/commonDataInterface'
import { unlessFailed } from '@/foundation/core/http'
import { sessionStore } from '@/foundation/core/keyValueStore'
import { maker } from '@/foundation/core/maker'
import { isEX } from '@/foundation/core/serverConfig'
import { getMainInstructionData, isFirstLogin, switchOnStockWarningPush } from '../api'
import type { Instruction } from '../types'

/** From these, the screens of accounts and debts count a newcomer's first week. */
const FIRST_WEEK_KEYS = [
  'financeAdvertisingLookedRegisterSevenDay',
  'clientDebtAdvertisingLookedRegisterSevenDay',
]

/** A newcomer gets the daily overview and the stock warnings until she switches them off. */
function initBusinessConfig() {
  const options = { device: ConfigDevice.shared, ignoreError: true }
  void unlessFailed(saveOrUpdateUserConfig('isSendStatisticMsg', true, options))
  void unlessFailed(switchOnStockWarningPush())
}

/**
 * Asks once in a run for each user, and again after a failure. For a newcomer it answers what her
 * guide shows. Every visitor of the demonstration account is one.
 */
export async function firstLoginFunc(): Promise<Instruction | undefined> {
  const marker = userKey(isEX() ? 'SESSION_ISFIRSTLOGIN_ex' : 'SESSION_ISFIRSTLOGIN_')
  if (sessionStore.get(marker) === '1') return undefined
  const isFirst = await unlessFailed(isFirstLogin())
  if (isFirst === undefined) return undefined
  sessionStore.set(marker, '1')
  if (!isFirst && !isEX()) return undefined

  if (!isEX()) for (const key of FIRST_WEEK_KEYS) localStorageByAccount(key, Date.now())
  initBusinessConfig()
  return (await unlessFailed(getMainInstructionData())) || maker.userGroup
}

import { ConfigDevice, saveOrUpdateUserConfig } from '@/foundation/core/commonDataInterface'
import { unlessFailed } from '@/foundation/core/http'
import { sessionStore } from '@/foundation/core/keyValueStore'
import { keyFor, remembered, rememberedByAccount } from '@/foundation/core/remembered'
import { isEX } from '@/foundation/core/serverConfig'
import { isFirstLogin, switchOnStockWarningPush } from '../api'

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

/** Whether the signed-in user has not seen the newcomer's guide yet. */
export const isGuideOwed = remembered('newcomerGuideOwed_', { for: 'userOrVisitor' })

/**
 * Asks once in a run for each user, and again after a failure. The back end calls a user new only
 * once, so the device notes that it owes her the guide. Every visitor of the demonstration is new.
 */
export async function firstLoginFunc(): Promise<void> {
  const marker = keyFor('userOrVisitor', 'SESSION_ISFIRSTLOGIN_')
  if (sessionStore.get(marker) === '1') return
  const isFirst = await unlessFailed(isFirstLogin())
  if (isFirst === undefined) return
  sessionStore.set(marker, '1')
  if (!isFirst && !isEX()) return

  isGuideOwed.value = 'true'
  if (!isEX()) for (const key of FIRST_WEEK_KEYS) rememberedByAccount(key).value = Date.now()
  initBusinessConfig()
}

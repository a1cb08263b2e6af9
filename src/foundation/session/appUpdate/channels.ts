import { pluginProxy, quietly } from '@/foundation/plugins'
import { getCodepushDeploymentKey } from '../api'

/** The shops of these terminals' makers admit no analytics, and have a package of their own. */
export const CHANNELS_OF_TERMINALS = ['shangmi-Channel', 'fuyousf-Channel']

/** Without a key of its own, the phone takes the hot updates of its build. */
export async function readDeploymentKey(): Promise<string | undefined> {
  const uuid = await quietly(pluginProxy.deviceInfo?.getUuid())
  return uuid ? getCodepushDeploymentKey(uuid).catch(() => undefined) : undefined
}

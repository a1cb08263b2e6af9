import { AppContext } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { getRights, rebuildRights } from './api'

export async function userAccResource(): Promise<void> {
  AppContext.rights = new Set(await getRights())
}

/**
 * For the screens that change roles or staff: the user's own rights may have changed with them. What
 * she has saved stays saved where they cannot be rebuilt: they are then as they were.
 */
export const refreshAccRecource = () => unlessFailed(rebuildRights().then(userAccResource))

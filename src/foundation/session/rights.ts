import { AppContext } from '@/foundation/core/appContext'
import { getRights, rebuildRights } from './api'

export async function userAccResource(): Promise<void> {
  AppContext.rights = new Set(await getRights())
}

/** For the screens that change roles or staff: the user's own rights may have changed with them. */
export async function refreshAccRecource(): Promise<void> {
  await rebuildRights()
  await userAccResource()
}

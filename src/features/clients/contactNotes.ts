import { defineWindow, toastShow } from '@/foundation/platform'
import type { PromotedClient } from './types'
import { addSystemVisit } from './visits/api'

/** Answers true once the user has saved a visit record. */
export const openAddVisit = defineWindow(() => import('./visits/AddVisitWindow.vue'))

export const openVisitRecords = defineWindow(() => import('./visits/VisitRecordsWindow.vue'))

/** Keeps a visit record of a contact with a member of a client crowd. */
export async function noteContact({ clientId }: PromotedClient, what: string): Promise<void> {
  await addSystemVisit(clientId, what)
  toastShow('添加回访记录成功！')
}

/** However often a screen shares something with her, one visit to it leaves one record. */
export function notingOnce(client: PromotedClient | undefined, what: string) {
  let isNoted = false
  return async () => {
    if (!client || isNoted) return
    isNoted = true
    await noteContact(client, what).catch((error) => {
      isNoted = false
      throw error
    })
  }
}

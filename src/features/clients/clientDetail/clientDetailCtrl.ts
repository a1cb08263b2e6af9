/*
 * Loads one client for the detail screen in two steps and offers the result as a single reactive
 * value. The record comes first and is enough to show the screen; each new record then triggers a
 * load of the extras, which are merged over it. Stale marks from elsewhere reload the record or,
 * after a deletion, close the screen. The same state serves both layouts, and switchLayout moves
 * between them.
 */
import { computed, watch } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { saveOrUpdateUserConfig } from '@/foundation/core/commonDataInterface'
import { unlessFailed } from '@/foundation/core/http'
import { useLoad, useScreen } from '@/foundation/platform'
import { getClientInfo, getTargetInfo } from '../api'
import { getLastPurchase } from '../parts/buying/api'
import { getOwnerNames } from '../names'
import { getClientPointRule } from '../pointRules/api'
import { getClientExtra } from '../routes/api'
import { ruleDiscount } from '../rules/pointDiscount'
import { getHeldTags } from '../tags/heldTags'
import type { Client } from '../types'

/** What only adds to her record. The detail shows without whatever of it cannot be read. */
async function getExtras(client: Client) {
  const [target, rule, names, tags, lastPurchase, clientExtra] = await Promise.all([
    unlessFailed(getTargetInfo(client.id)),
    unlessFailed(getClientPointRule(client.id)),
    getOwnerNames(client),
    unlessFailed(getHeldTags(client)),
    unlessFailed(getLastPurchase(client.id)),
    unlessFailed(getClientExtra(client.id)),
  ])
  return {
    ...names,
    tags,
    clientExtra,
    birthday: target?.birthday,
    pointDiscount: ruleDiscount(rule, client.clientPointDiscount),
    lastPurchase,
  }
}

export type ClientInfo = Awaited<ReturnType<typeof getClientInfo>> &
  Partial<Awaited<ReturnType<typeof getExtras>>>

/** What the two layouts of the detail share. */
export function useClientDetail() {
  const screen = useScreen<'eventmenu.clientDetail'>()
  const { id, lastBusinessTime, tabKey } = screen.params

  const record = useLoad(() => getClientInfo(id))
  // Before the record has arrived this yields undefined and sends no requests. The watch below
  // runs it again for each new record.
  const extras = useLoad(async () => record.data.value && getExtras(record.data.value.client))
  watch(record.data, extras.reload)
  // Spreading extras that are still undefined adds nothing, so the bare record shows at once and
  // is filled in later.
  const data = computed<ClientInfo | undefined>(
    () => record.data.value && { ...record.data.value, ...extras.data.value },
  )

  let isDeleted = false
  // Setting the flag keeps the handler below from reloading a client that no longer exists.
  screen.onStale('deletedClient', (ids) => {
    isDeleted = ids.includes(id)
    return isDeleted && screen.back()
  })
  screen.onStale(['clients', 'balances'], () => isDeleted || record.reload())

  const isTabbed = screen.name === 'eventmenu.newClientDetail'

  async function switchLayout() {
    // From the tabbed layout the state becomes 'eventmenu.clientDetail' and the stored setting
    // '0'; from the other it is the reverse, with '1'.
    AppContext.clientDetailState = isTabbed ? 'eventmenu.clientDetail' : 'eventmenu.newClientDetail'
    await screen.replace(AppContext.clientDetailState, screen.params)
    await saveOrUpdateUserConfig('newClientDetail', isTabbed ? '0' : '1')
  }

  return { id, lastBusinessTime, tabKey, info: { ...record, data }, isTabbed, switchLayout }
}

export type ClientDetail = ReturnType<typeof useClientDetail>

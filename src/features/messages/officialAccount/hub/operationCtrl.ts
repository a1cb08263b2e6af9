/*
 * Runs the hub from which the notices, fans, replies and menu of the official account are opened.
 * On entry it asks for the notice types that are still offered and for the account's state; the
 * tiles follow from those types and the shop's industry. A tap passes its checks in a fixed order:
 * the account's state, the user's rights, the usage log, then the tile's own destination. The
 * request for the state is kept, so that an early tap can wait for it instead of sending another.
 */
import { computed, shallowRef } from 'vue'
import { AppContext, getUserAccResource, RETAIL, RIGHT_REFUSED } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { sessionStore } from '@/foundation/core/keyValueStore'
import { setLog } from '@/foundation/core/log'
import {
  defineWindow,
  go,
  goByName,
  liveStates,
  showAlert,
  useScreen,
  whileHere,
} from '@/foundation/platform'
import {
  AccountState,
  inviteToFollow,
  openAuthorizationPrompt,
  useOfficialAccount,
} from '@/foundation/services/sharing/officialAccount'
import { getVisibleNoticeTypes } from '../api'
import { shownTiles, type Tile } from './tiles'

const openAccountWindow = defineWindow(() => import('./AccountWindow.vue'))

const ENTERED = '进入微信自动化经营后台页'
const STATE_TEXTS: Partial<Record<number, string>> = {
  [AccountState.unauthorized]: '（未授权）',
  [AccountState.authorized]: '（已授权）',
}

/**
 * Both rights are needed. The alert is not awaited, so the answer is given at once.
 */
function mayOperate(): boolean {
  const isAllowed =
    getUserAccResource('marketingManagementView') && getUserAccResource('marketingManagementEdit')
  if (!isAllowed) void showAlert(RIGHT_REFUSED)
  return isAllowed
}

/** The hub of the official account. */
export function useOperation() {
  const screen = useScreen()
  const { currentState, platformInfo, getCurrentState } = useOfficialAccount()
  // Whatever is not retail counts as 1, the value that the tiles use for wholesale.
  const industry = AppContext.industryAttributeType === RETAIL ? RETAIL : 1
  const industrySuffix = industry === RETAIL ? '-零售' : '-批发'
  // Takes the last but one of the live states as the source of this visit. If there is just one,
  // `before` is that state itself.
  const [before] = liveStates().slice(-2)
  const sourceSuffix = before === 'eventmenu.main' ? '-来源首页' : '-来源其他'

  const codes = shallowRef<unknown[]>()
  const groups = computed(() => shownTiles({ industry, codes: codes.value }))

  async function getAutomatedList() {
    // When the request fails, the codes of the last success stay. Before the first success they
    // are undefined, and then no tile is left out for its code.
    codes.value = (await unlessFailed(getVisibleNoticeTypes())) ?? codes.value
  }

  // Writes two entries for a state without a text and four for one with a text: each key once
  // plain and once with the state's number added.
  function logEntry(state: number) {
    const kinds = [
      ['wechatPlatform_backstage', sourceSuffix],
      ['wechatPlatform_backstage_type', industrySuffix],
    ] as const
    for (const [key, suffix] of kinds) {
      setLog(screen.name, key, ENTERED + suffix)
      const text = STATE_TEXTS[state]
      if (text) setLog(screen.name, `${key}_state${state}`, ENTERED + text + suffix)
    }
  }

  // Set only after the state has arrived, so an entry whose request failed leaves the logging to
  // the next one.
  let isLogged = false
  let reading: ReturnType<typeof getCurrentState> | undefined
  screen.onEnter(async () => {
    void getAutomatedList()
    const state = await (reading = getCurrentState())
    if (!isLogged) logEntry(state)
    isLogged = true
  })

  async function authorizeService() {
    if (!mayOperate()) return
    setLog(
      screen.name,
      'wechatPlatform_backstage_authorization',
      `点击【授权公众号】${industrySuffix}`,
    )
    await go('eventmenu.authorizationProcess')
  }

  /** Without an authorised account nothing here works, whatever the user may do. */
  async function routerTo({ name, title, router, params }: Tile) {
    // The tap may be faster than the answer.
    if (currentState.value !== AccountState.authorized && reading) await whileHere(reading)
    if (currentState.value !== AccountState.authorized) {
      // `authorizeService` checks the rights itself, which is why this prompt may come before
      // `mayOperate`.
      return openAuthorizationPrompt(authorizeService)
    }
    if (!mayOperate()) return
    setLog(screen.name, `wechatPlatform_backstage_${name}`, `点击【${title}】${industrySuffix}`)
    if (name === 'inviteAttention') return inviteToFollow()
    // The list of notices may still be narrowed to those of one activity.
    if (name === 'noticeRecord') ['businessType', 'pushState'].forEach(sessionStore.remove)
    if (router) return goByName(router, params)
    // Reached by a tile without a `router` other than the invitation, such as
    // 'authorizationManagement'. A truthy answer from the window starts the authorisation.
    if (await openAccountWindow({ account: platformInfo.value })) await authorizeService()
  }

  return { currentState, platformInfo, groups, routerTo, authorizeService }
}

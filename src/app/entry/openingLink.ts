import { nextTick, watch } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { sessionStore } from '@/foundation/core/keyValueStore'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { currentState, findScreen, fromHere } from '@/foundation/platform'
import { pluginProxy } from '@/foundation/plugins'
import { configurationLoaded } from '@/foundation/session/afterLogin'
import { isAway } from './resume'
import { keepOpeningLink, onOpeningLink, OPENING_LINK_KEY } from '../shell/openingLink'
import { aForAccResource } from '@/foundation/session/functionTaps'
import { parseAppLink } from '@/foundation/services/links/linkRules'
import { openLink, openLinkInIframe } from '@/foundation/services/links/links'

/** The user is signed in and at her screens, and no lock is up or about to go up. */
function mayFollowLink(): boolean {
  const isAtTheDoor = ['signin', 'tutorial', 'gestureUnLock', undefined].includes(currentState())
  return AppContext.isSignedIn && !AppContext.isLocked && !isAway.value && !isAtTheDoor
}

async function openState(name: string): Promise<void> {
  const screen = findScreen(name)
  if (name === 'eventmenu.main') await fromHere().home()
  else if (screen && !screen.needsParams && !screen.isOpen) await aForAccResource(undefined, name)
}

/** Follows the link that opened the app, once. Until it may be followed, it is left waiting. */
async function handleAppUrl(): Promise<void> {
  if (!sessionStore.get(OPENING_LINK_KEY) || !mayFollowLink()) return
  // The home screen, or the user's settings on their arrival, may yet put the lock up.
  await configurationLoaded()
  await nextTick()
  if (!mayFollowLink()) return

  const link = parseAppLink(sessionStore.get(OPENING_LINK_KEY) ?? '', ServerConfig.appScheme)
  sessionStore.remove(OPENING_LINK_KEY)
  if (link?.kind === 'iniframe') await openLinkInIframe('', link.target)
  if (link?.kind === 'inappbrowser') await openLink(link.target, true)
  if (link?.kind === 'state') await openState(link.target)
}

export function followOpeningLinks(): void {
  pluginProxy.app.onOpenUrl(keepOpeningLink)
  onOpeningLink(handleAppUrl)
  watch(mayFollowLink, handleAppUrl)
}

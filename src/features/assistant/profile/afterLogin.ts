/*
 * Loads the agent profile and, alongside it, sets whether two menu entries are hidden, asking the
 * gate only once the published config is there.
 */
import { commonConfigLoaded } from '@/foundation/core/commonDataInterface/publishedConfig'
import { verifyAiAssistant } from '@/foundation/services/aiAssistantGate'
import { Menu } from '@/foundation/session/menu'
import { agentLoaded } from './agentProfile'

async function hideWhileReviewed() {
  await commonConfigLoaded()
  const isHidden = verifyAiAssistant()
  for (const entry of [Menu.AIASSISTANT, Menu.CLIENTSUPPORT]) entry.entranceHide = isHidden
}

export const afterLogin = () => Promise.all([hideWhileReviewed(), agentLoaded()])

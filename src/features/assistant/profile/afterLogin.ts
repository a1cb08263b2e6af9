import { commonConfigLoaded } from '@/foundation/core/commonDataInterface/publishedConfig'
import { verifyAiAssistant } from '@/foundation/services/aiAssistantGate'
import { Menu } from '@/foundation/session/menu'
import { agentLoaded } from './agentProfile'

async function hideWhileReviewed() {
  await commonConfigLoaded()
  Menu.AIASSISTANT.entranceHide = verifyAiAssistant()
}

export const afterLogin = () => Promise.all([hideWhileReviewed(), agentLoaded()])

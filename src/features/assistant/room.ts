/*
 * Tells the platform what the assistant offers: work after login, picture search, its screens and
 * two entries for the menu. The feature's own modules are imported inside functions, so their code
 * loads when it is first needed and not with this list. Both entries open the same screen; the one
 * for customer care passes tabId 4, the fourth tab of the assistant's list, which bears the same
 * name.
 */
import handHeart from '@phosphor-icons/core/duotone/hand-heart-duotone.svg?raw'
import magicWand from '@phosphor-icons/core/duotone/magic-wand-duotone.svg?raw'
import { baseMarketing, clientInfo } from '@/foundation/core/constants/menuType'
import type { Room } from '@/foundation/platform'
import { verifyAiAssistant } from '@/foundation/services/aiAssistantGate'

/**
 * With satisfies the object is checked against Room but keeps its own narrower type.
 */
export default {
  afterLogin: [async () => (await import('./profile/agentProfile')).agentLoaded()],
  pictureSearch: [async () => (await import('./pictureSearch/searchByPicture')).pictureSearch],
  screens: {
    'eventmenu.aiAssistant': { load: () => import('./aiAssistant/AiAssistant.vue') },
    'eventmenu.aiAssistantSetting': { load: () => import('./profile/AiAssistantSetting.vue') },
    'eventmenu.uploadImage': {
      load: () => import('./pictureSearch/UploadImage.vue'),
      right: 'goodsManView',
    },
    'eventmenu.searchResult': {
      load: () => import('./pictureSearch/SearchResult.vue'),
      needsParams: true,
    },
  },
  // prettier-ignore
  functions: [
    { key: 'CLIENTSUPPORT', hashValue: '32', name: '客户关怀', hint: '写贴心问候', drawing: handHeart, state: 'eventmenu.aiAssistant', stateParam: { tabId: 4 }, heading: clientInfo, place: 240, entranceHide: verifyAiAssistant, authority: 'clientView' },
    { key: 'AIASSISTANT', hashValue: '92', name: 'AI营销助手', hint: '帮您写文案', drawing: magicWand, state: 'eventmenu.aiAssistant', heading: baseMarketing, place: 420, entranceHide: verifyAiAssistant },
  ],
} satisfies Room

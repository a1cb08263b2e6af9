/*
 * Supplies the popups that the sharing service uses for authorising the official account, for
 * inviting followers and for the steps after authorisation.
 */
import { defineWindow } from '@/foundation/platform'
import {
  authorizeService,
  type OfficialAccountPopups,
} from '@/foundation/services/sharing/officialAccount'

const openPrompt = defineWindow(() => import('./AuthorizationPopup.vue'))
const openCode = defineWindow(() => import('./InvitationPopup.vue'))
const openNextSteps = defineWindow(() => import('./AfterAuthorizationPopup.vue'))

export const officialAccountPopups: OfficialAccountPopups = {
  // A caller may hand in its own way to authorise; it runs only if the prompt gives a truthy
  // answer.
  async openAuthorization(authorize = authorizeService) {
    if (await openPrompt()) await authorize()
  },
  openInvitation: (audience) => openCode({ audience }),
  openAfterAuthorization: () => openNextSteps(),
}

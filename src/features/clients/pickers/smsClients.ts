import { defineWindow } from '@/foundation/platform'

/**
 * Chooses the clients who get a text message. It answers them once the user confirms, which may be
 * none; `action` says on the button what that does.
 */
export const pickSmsClients = defineWindow(() => import('../smsClients/SmsClientWindow.vue'))

import {
  diraServices,
  ifAccepted,
  StatusCode,
  unlessFailed,
  type Envelope,
} from '@/foundation/core/http'
import { remembered } from '@/foundation/core/remembered'
import { publicBurialMethod } from '@/foundation/core/log'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { defineWindow } from '@/foundation/platform'

const openInvitation = defineWindow(() => import('./FreeSmsInvitation.vue'))

const shownDays = remembered('show-msg-alert-modal-count-arr-new', {
  for: 'device',
  as: Array.isArray,
})
const wasInvited = remembered('show-msg-alert-modal-isconfirm', {
  for: 'device',
  as: ['true', 'false'],
})
const MOST_SHOWINGS = 3
const SCENE = { params: { scene: 'wholesale' }, ignoreError: true }

const post = <Reply = Envelope>(path: string, options = {}) =>
  unlessFailed(
    diraServices.fullPathHttpPost<Reply>(ServerConfig.cloudServer + path, undefined, options),
  )

async function judgeBdIsInvitationToTry(): Promise<boolean> {
  const reply = await post<Envelope<boolean>>('/push/mss/sms/v2/zel/v2/invitationToTry.ac', SCENE)
  return ifAccepted(reply) === true
}

/** Takes the company off the list of those who are invited. */
export const outInvitationToTry = () => post('/push/mss/sms/v2/zel/v2/outInvitationToTry.ac', SCENE)

/** Switches the free messages on. Tells whether that worked. */
export async function saveUserCategoryForFreeSms(): Promise<boolean> {
  const reply = await post('/push/mss/sms/v2/zel/saveUserCategoryForAllFreeSms.ac')
  return reply?.statusCode === StatusCode.success
}

export const logInvitation = (name: 'pv' | 'action', value: string) =>
  publicBurialMethod('BillMessageInvitationPopup2', name, value)

/**
 * Invites the company to try the free messages, if the service wants that: once on each day of the
 * week, and three times in all on this device. Tells whether the service was asked.
 */
export async function checkIfShowMsgAlertModal(host: {
  /** The user may have gone elsewhere before the service answers. */
  isWanted(): boolean
  onSwitchedOn(): unknown
}): Promise<boolean> {
  const shownOn: unknown[] = shownDays.value ?? []
  const today = new Date().getDay()
  if (shownOn.length >= MOST_SHOWINGS || shownOn.includes(today)) return false
  if ((await judgeBdIsInvitationToTry()) && host.isWanted()) {
    shownDays.value = [...shownOn, today]
    wasInvited.value = true
    logInvitation('pv', 'pv')
    if (await openInvitation()) await host.onSwitchedOn()
  }
  return true
}

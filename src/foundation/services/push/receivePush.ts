/*
 * Decides what a push does, both when it arrives in the running app and when the user taps it in
 * the phone's list. `read` first brings the notification into one form and finds the listener for
 * its event. An arriving push with a listener goes straight to it; another may be announced by
 * sound and then asks the user whether to open it. Both paths wait in `isUserPresent` before they
 * show a notice or open a page for the user.
 */
import { watch } from 'vue'
import { AppContext, currentSession } from '@/foundation/core/appContext'
import { device } from '@/foundation/core/device'
import { diraServices, newSaveKey, type Envelope } from '@/foundation/core/http'
import { isRecord } from '@/foundation/core/keyValueStore'
import { parseJson } from '@/foundation/core/text/texts'
import { currentState, offered } from '@/foundation/platform'
import { isScreenSaving } from '@/foundation/platform/useSave'
import type { PushNotification } from '@/foundation/plugins'
import { createConfirm } from '@/foundation/widgets/notices/createConfirm'
import { getUnreadMsgCount } from '../chat/unread'
import { goToMessage } from '../links/goToMessage'
import { mediaFactory } from '../sounds/announcements'
import { mediaPlayerInBrdOrderNotice } from '../sounds/sounds'
import { doJpushActivity, jpushActivityItem, keepActivityFloat } from './activities'
import type { PushListener } from './types'

const ACTIVITY_POPUP = 'jpushActivityModal'

const ownListeners: PushListener[] = [
  { event: ACTIVITY_POPUP, hear: ({ parameter }) => (jpushActivityItem.value = parameter) },
  { event: 'jpushActivityFloat', hear: ({ parameter }) => keepActivityFloat(parameter) },
]

const notices = createConfirm()

/**
 * Each field is looked up on the notification itself and then in its `extras`. A parameter may
 * come as JSON text or as an object; whatever is no record in the end becomes an empty one, so
 * hearers can read fields from it without a check.
 */
function read(notification: PushNotification) {
  const field = (name: string) => notification[name] ?? notification.extras?.[name]
  const text = (name: string) => (typeof field(name) === 'string' ? String(field(name)) : '')
  const parameter = parseJson(text('parameter')) ?? field('parameter')
  const event = text('event')
  return {
    event,
    listener: [...ownListeners, ...offered('pushListeners')].find((one) => one.event === event),
    parameter: isRecord(parameter) ? parameter : {},
    title: text('title'),
    alert: text('alert'),
    path: text('path'),
    param: field('param'),
    isAnnounced: text('voiceBroadcast') === 'true',
  }
}

const isUserFree = () =>
  AppContext.isSignedIn &&
  !AppContext.isLocked &&
  currentState() !== 'gestureUnLock' &&
  !isScreenSaving()

/** Waits out a lock or a save, and answers whether the user for whom it waited is still there. */
async function isUserPresent(): Promise<boolean> {
  // Taken before the wait, so that a session begun meanwhile counts as gone even though a user is
  // signed in again.
  const session = currentSession()
  const isGone = () => !AppContext.mainUserInfo || session !== currentSession()
  const isSettled = () => isGone() || isUserFree()
  // `watch` reports only changes, so a state that is already settled must be checked first or the
  // wait would not end. A sign-out settles it too.
  if (!isSettled()) await new Promise((goOn) => watch(isSettled, goOn, { once: true }))
  return !isGone()
}

/** A push can be forged or outdated, so the amount is the one that the back end has booked. */
async function announcePayment(businessSn: string): Promise<void> {
  const { object: trade } = await diraServices.postEncode<
    Envelope<{ tradeStatus?: string; amount?: number | string | null } | null>
  >('/admin/inner/pay/getSalePayTrade.ac', {}, { params: { businessSn }, ignoreError: true })
  // `Number(null)` is 0, so a missing amount is passed as NaN, which can be told from a booked
  // zero.
  if (trade?.tradeStatus === 'success') mediaFactory.audio.start(Number(trade.amount ?? NaN))
}

/** A push has arrived while the app runs. A browser behaves as Android does. */
export async function receivePush(notification: PushNotification): Promise<void> {
  if (!AppContext.mainUserInfo) return
  const { listener, parameter, title, alert, path, param, isAnnounced } = read(notification)
  if (listener) {
    await listener.hear({ parameter, pushCode: notification.messageId || newSaveKey() })
    return
  }
  if (device.platform !== 'ios') {
    // Not awaited, so a slow or failed request holds up neither the notice nor the unread count.
    if (path === 'eventmenu.paymentRecord') announcePayment(String(param)).catch(() => undefined)
    if (isAnnounced) mediaPlayerInBrdOrderNotice.play()
  }
  void getUnreadMsgCount()
  if (!(await isUserPresent())) return
  if (await notices.show({ title, content: alert || undefined, okText: '查看' })) {
    await goToMessage(path, param)
  }
}

/** The user has tapped a push in the phone's own list. */
export async function openPush(notification: PushNotification): Promise<void> {
  const { event, listener, parameter, path, param } = read(notification)
  if (!(await isUserPresent())) return
  if (event === ACTIVITY_POPUP) {
    // The tap opens the activity itself, so the popup waiting on the home screen is cleared first
    // and does not offer it again.
    jpushActivityItem.value = undefined
    await doJpushActivity(parameter)
  } else if (event === 'jpushActivityFloat') keepActivityFloat(parameter)
  else if (!listener) await goToMessage(path, param)
}

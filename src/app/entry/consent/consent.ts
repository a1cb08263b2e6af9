import { AppContext } from '@/foundation/core/appContext'
import { device } from '@/foundation/core/device'
import { remembered } from '@/foundation/core/remembered'
import { setLog } from '@/foundation/core/log'
import { currentState, defineWindow } from '@/foundation/platform'
import { pluginProxy, quietly } from '@/foundation/plugins'

// A window and not a dialog: it must step aside while the user reads the terms that it links to.
const openConsentPopup = defineWindow(() => import('./ConsentPopup.vue'))

const lastConsent = remembered('isReadAndAgree', { for: 'device', as: ['true', 'false'] })
const onceAgreed = remembered('isAutoOpenReadAndAgreePopup', {
  for: 'device',
  as: ['true', 'false'],
})

let hasInitPlugin = false

async function initPlugin(): Promise<void> {
  if (!device.isPhone) return
  const [{ startPlugins }] = await Promise.all([import('./pluginStart'), pluginProxy.app.ready()])
  // The consent may have been withdrawn while the phone was getting ready.
  if (!AppContext.isReadAndAgree || hasInitPlugin) return
  hasInitPlugin = true
  await startPlugins()
}

export function restoreConsent(): void {
  AppContext.isReadAndAgree = lastConsent.value
  void initPlugin()
}

export function setReadAndAgree(isAgreed: boolean): void {
  AppContext.isReadAndAgree = isAgreed
  lastConsent.value = isAgreed
  if (isAgreed) onceAgreed.value = true
  void initPlugin()
}

/** She has agreed on this device, whatever a screen has unticked since. */
export const hasOnceAgreed = () => onceAgreed.value

/**
 * Answers after a sign-in whether the user consents. One that passed no box, as at a start, goes by
 * what she has once agreed to, or a start without a network would keep the plugins off for good.
 */
export function consentAfterSignIn(): boolean {
  if (hasOnceAgreed() && !AppContext.isReadAndAgree) setReadAndAgree(true)
  return AppContext.isReadAndAgree
}

/** Tells whether the user consents, and asks her if she has not yet. */
export async function readAndAgreePopup(): Promise<boolean> {
  if (!AppContext.isReadAndAgree && (await openConsentPopup())) setReadAndAgree(true)
  return AppContext.isReadAndAgree
}

/** Android's shell has a privacy window of its own, which it shows before the page has loaded. */
async function hasAnsweredNativeWindow(): Promise<boolean> {
  return (await quietly(pluginProxy.preferences?.getString('PrivacyWindow', 'show'))) === 'no'
}

/** Asked at every start until the user has once agreed, whatever she unticks later. */
export async function readAndAgreePopupWhenFirstOpen(): Promise<void> {
  if (hasOnceAgreed() || (await hasAnsweredNativeWindow())) return
  if (!(await openConsentPopup({ isFirstOpening: true }))) return
  setReadAndAgree(true)
  setLog(currentState(), 'Agreement', { action_type: 'Agreement_popup' })
}

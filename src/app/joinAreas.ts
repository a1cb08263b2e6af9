import { onAfterLogin } from '@/startup/session/afterLogin'

/**
 * Where the areas take part in what start-up does for all of them, without start-up knowing them:
 * `onAfterLogin` for what they load with the configuration, `interceptNavigation` for visits that
 * they send elsewhere.
 */
export function joinAreas(): void {
  onAfterLogin(async () => (await import('@/print/settings/afterLogin')).loadPrintSettings())
}

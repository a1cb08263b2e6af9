import { currentState, goByName, pressBack } from '@/foundation/platform'
import { linkableScreens } from '@/foundation/platform/screens'
import { areWindowsAhead } from '@/foundation/platform/windows/windows'
import { configurationLoaded } from '@/foundation/session/afterLogin'

export const automation = {
  go: goByName,
  pressBack,
  currentState,
  linkableScreens,
  configurationLoaded,
  areWindowsAhead,
}

/** Lets journeys, the bench and the screenshots open a state. It passes the same checks as a tap. */
export function offerAutomation(): void {
  if (navigator.webdriver) window.corvio = automation
}

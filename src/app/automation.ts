import { currentState, goByName, pressBack } from '@/platform'
import { linkableScreens } from '@/platform/screens'
import { configurationLoaded } from '@/startup/session/afterLogin'

const automation = { go: goByName, pressBack, currentState, linkableScreens, configurationLoaded }

declare global {
  interface Window {
    corvio: typeof automation
  }
}

/** Lets journeys, the bench and the screenshots open a state. It passes the same checks as a tap. */
export function offerAutomation(): void {
  if (navigator.webdriver) window.corvio = automation
}

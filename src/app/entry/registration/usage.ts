import { watch } from 'vue'
import { setAliLogByParams, umengOnEventWithParameters } from '@/foundation/core/log'
import { dateFormat } from '@/foundation/core/time/dates'
import { currentState } from '@/foundation/platform'

export function logRegistrationStep(key: string, phone: string, more?: object): void {
  const opTime = dateFormat(new Date(), 'yyyy-MM-dd hh:mm:ss')
  setAliLogByParams(key, '', { ...more, phone, opTime })
}

let isLoggingScreens = false

/** The maker wants to know where newcomers look around. It goes on for the rest of the run. */
export function logVisitedScreens(): void {
  if (isLoggingScreens) return
  isLoggingScreens = true
  watch(currentState, (routeName) =>
    umengOnEventWithParameters('experience_Browsing_Page', { routeName }),
  )
}

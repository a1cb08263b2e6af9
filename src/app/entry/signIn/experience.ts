/*
 * Logs the tap, signs in to the demonstration account under a spinner, and alerts when that is
 * refused.
 */
import { isRefused } from '@/foundation/core/http'
import { setLog, umengOnEventWithLabel, umengOnEventWithParameters } from '@/foundation/core/log'
import { currentState, showAlert, withSpinner } from '@/foundation/platform'
import { logInToExperience } from '@/foundation/session/signIn'

/** The demonstration button of the sign-in and registration screens. */
export async function signInToExperience(): Promise<void> {
  umengOnEventWithParameters('loginPage_behavior', { actionType: 'click_experience' })
  setLog(currentState(), 'goExperience', { action_type: 'homepage_Experience' })
  try {
    await withSpinner(logInToExperience())
  } catch (error) {
    // Only a refusal is explained here; other errors go on to the caller.
    if (!isRefused(error)) throw error
    void showAlert('体验帐号登录失败')
  }
  // Reached after a success and also after a refusal, but not when an error is thrown on.
  umengOnEventWithLabel('loginPage_tiyanButton', '登录页体验按钮')
}

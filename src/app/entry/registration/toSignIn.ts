/*
 * Logs the direct sign-in tap, then restarts at sign-in with any given fields.
 */
import { umengOnEventWithLabel } from '@/foundation/core/log'
import { restart, type ScreenParams } from '@/foundation/platform'

export function signInDirectly(params?: ScreenParams['signin']) {
  umengOnEventWithLabel('registerPage_directLogin', '在注册页面下，点击【直接登录】按钮')
  return restart('signin', params)
}

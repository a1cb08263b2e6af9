import { defineWindow, toastShow } from '@/foundation/platform'

/** Sends the captcha's word to the back end, and tells whether that took it. */
export type CaptchaVerifier = (captchaVerifyParam: string) => Promise<boolean>

declare global {
  interface Window {
    /** A page that carries a captcha service starts its challenge here… */
    clickCaptchaBoxFunc?(): void
    /** …and reports here once the user has passed it. */
    captchaVerifyCallbackFunction?(param: string, answer: (isTaken: boolean) => void): void
  }
}

const openCaptchaPanel = defineWindow(() => import('./CaptchaPanel.vue'))

/** Lets the user show that she is a person: by the page's service, or else by a picture code. */
export async function startCaptcha(verify: CaptchaVerifier): Promise<void> {
  if (!window.clickCaptchaBoxFunc) return openCaptchaPanel({ verify })
  window.captchaVerifyCallbackFunction = (param, answer) => void verify(param).then(answer)
  try {
    window.clickCaptchaBoxFunc()
  } catch {
    toastShow('网络开了个小差，请重试！')
  }
}

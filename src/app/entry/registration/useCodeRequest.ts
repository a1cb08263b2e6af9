/*
 * Sends a text or voice code to the typed number and keeps what came of it. getValidateSMS checks
 * the network and the number, has a voice call confirmed, and starts the captcha; the captcha
 * calls onCaptchaPassed, which sends the request and answers whether it is settled. The outcome
 * lands in isRegister, sentTo and the form, which the register screen reads to choose its next
 * step. isVoice selects the kind of code and the label of the form's button.
 */
import { computed, ref } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { setAliLog, umengOnEventWithLabel } from '@/foundation/core/log'
import {
  reportFailure,
  showAlert,
  showConfirm,
  toastHint,
  toastShow,
  withSpinner,
} from '@/foundation/platform'
import { type PhonePre, usePhoneForm } from '../phoneForm/usePhoneForm'
import { askForCode, RegisterStatus, saveProspectiveUser, SmsType } from './api'
import { startCaptcha } from './captcha'

/** From the typed number, through the captcha, to a code that is on its way. */
export function useCodeRequest(phonePre?: PhonePre | null) {
  const isVoice = ref(false)
  const form = usePhoneForm(() => (isVoice.value ? '获取语音验证码' : '获取验证码'), phonePre)
  const isRegister = ref(false)
  /** The number that the last code went to, whatever has been typed since. */
  const sentTo = ref('')
  let cellPhoneMapId: number | undefined

  async function noteProspectiveUser() {
    // Saved at most once with success: a known id is reused by later requests, while a failure
    // leaves it undefined and the next request tries again.
    cellPhoneMapId ??= await saveProspectiveUser(form.getSubmitCellphone()).catch(() => undefined)
    if (!cellPhoneMapId) return
    setAliLog('click_on_get_verification_code', JSON.stringify({ id: cellPhoneMapId }))
  }

  async function sendRequest(captchaVerifyParam: string): Promise<boolean> {
    const cellphone = form.getSubmitCellphone()
    const { pre, smsCode } = form.validatePhone
    // Example for the flag: after a code to number A, asking for B sends true, and asking for A
    // again sends undefined. Before any code has gone out, sentTo is empty and the flag stays
    // undefined too.
    const { statusCode, content } = await askForCode({
      cellphone,
      pre,
      captchaVerifyParam,
      smsType: isVoice.value ? SmsType.voice : SmsType.text,
      smsCode: smsCode || undefined,
      // The wait after a code that went to a mistyped number need not hold for the right one.
      clearLastSendTimeFlag: sentTo.value && sentTo.value !== cellphone ? true : undefined,
    })
    // Every reply rewrites this, so a later number that is free clears the mark of an earlier one
    // that was taken.
    isRegister.value = statusCode === RegisterStatus.registered
    if (isRegister.value) {
      toastShow('该手机号已经注册，请直接登录')
    } else if (statusCode === RegisterStatus.done) {
      toastShow('验证码发送成功', { position: 'center' })
      sentTo.value = cellphone
      form.codeWasSent()
    } else {
      toastShow(content || '验证码发送失败，请重试')
      // False tells the captcha that the request failed. An already registered number answers true
      // like a sent code, as another try would not change it.
      return false
    }
    return true
  }

  async function onCaptchaPassed(captchaVerifyParam: string): Promise<boolean> {
    // Errors are reported here and turned into false, so the captcha gets an answer instead of a
    // rejected promise.
    try {
      return await withSpinner(sendRequest(captchaVerifyParam))
    } catch (error) {
      reportFailure(error)
      return false
    }
  }

  function confirmNumber() {
    umengOnEventWithLabel('registerPage_voiceIdentifyCode', '在注册页面下，点击【语音验证码】按钮')
    return showConfirm(`验证码将拨打至号码:\n${form.getSubmitCellphone()}`, {
      title: '确认手机号',
      buttons: ['取消', '好'],
    })
  }

  async function getValidateSMS() {
    // Offline, nothing else is checked: once the alert is closed the page reloads, and what was
    // typed in this form's memory goes with it.
    if (!AppContext.isNetworkOK) {
      await showAlert('检测到网络环境异常，点击确定后自动修复！')
      return location.reload()
    }
    // Cleared before the checks, so that an attempt stopped by them does not leave the previous
    // number's result standing.
    isRegister.value = false
    if (!form.validatePhone.cellphone) return toastHint('请输入手机号')
    if (!form.isValid) return toastHint('请输入正确的手机号')
    // Not awaited, because this note on the side must not hold up the captcha; a failed save is
    // swallowed inside.
    void noteProspectiveUser()
    if (!isVoice.value) {
      umengOnEventWithLabel('registerPage_getSMS', '在注册页面下，点击【获取验证码】按钮')
    } else if (!(await confirmNumber())) return
    await startCaptcha(onCaptchaPassed)
  }

  /** Only mainland numbers are called, and only once a code has had its minute to arrive. */
  const offersOtherWay = computed(
    () =>
      form.showSMSCodeValidate &&
      !form.countdown.isRunning &&
      (isVoice.value || !form.validatePhone.pre),
  )

  // Only the mode flips here. No code is sent until getValidateSMS is called again.
  function changeValidate() {
    isVoice.value = !isVoice.value
    toastShow(isVoice.value ? '已切换到语音验证码方式' : '已切换到短信验证码方式')
  }

  return { form, sentTo, isVoice, isRegister, offersOtherWay, getValidateSMS, changeValidate }
}

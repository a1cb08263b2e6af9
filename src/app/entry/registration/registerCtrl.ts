/*
 * Takes a phone number through its code check and on to the registration details. The number form
 * and the sending of codes come from useCodeRequest; added here are the check of the typed code,
 * the step to registerInfo and the ways out to sign-in. A tap on register runs through consent,
 * checkCode and goOn inside one useSave run. What travels onward is sentTo, not the typed number,
 * so the number registered is the one that received a code.
 */
import { onMounted } from 'vue'
import { device } from '@/foundation/core/device'
import { setLog, umengOnEventWithLabel } from '@/foundation/core/log'
import {
  go,
  liveStates,
  Priority,
  restart,
  showChoice,
  toastShow,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { lastAreaCode } from '@/foundation/session/storageService'
import { readAndAgreePopup } from '../consent/consent'
import { checkCode, RegisterStatus } from './api'
import { signInDirectly } from './toSignIn'
import { logRegistrationStep } from './usage'
import { useCodeRequest } from './useCodeRequest'

async function confirmLeaving(): Promise<boolean> {
  const buttons = ['退出', device.isPhone ? '继续等待' : '等待']
  // Answer 1 counts as leaving; any other answer keeps her on the screen.
  return (await showChoice('验证码发送可能略有延迟', buttons, { title: '确认退出注册?' })) === 1
}

function logNextStep(isFromEx?: boolean) {
  const label = '在【注册】页面下，点击【注册】按钮，进入【注册信息】页面'
  if (isFromEx)
    umengOnEventWithLabel('registerInfoPage_registerButtonFromEx', `来源于体验环境，${label}`)
  else umengOnEventWithLabel('registerInfoPage_registerButton', label)
}

export function useRegister() {
  const screen = useScreen<'register'>()
  const { phonePre, isFromEx } = screen.params
  const { sentTo, ...request } = useCodeRequest(phonePre)
  const { form } = request
  const { saving: isChecking, run } = useSave()

  onMounted(() => isFromEx && readAndAgreePopup())

  screen.onBack(Priority.screen, async () => {
    // The question is asked only while the code field is shown, since before that no code is being
    // waited for.
    if (form.showSMSCodeValidate && !(await confirmLeaving())) return
    // When this is the sole live screen there is nothing to go back to, so sign-in is opened
    // instead.
    await (liveStates().length > 1 ? screen.back() : restart('signin'))
  })

  async function goOn() {
    // Kept without its first character: '+86' is stored as '86', and the sign-in screen puts the
    // plus sign back when it looks the code up.
    lastAreaCode.value = form.areaCode.slice(1)
    logRegistrationStep('click_register_btn_success_pv', sentTo.value)
    await go('registerInfo', { phoneNumber: sentTo.value })
    logNextStep(isFromEx)
    // A code works once: should she come back, she starts afresh.
    form.validatePhone.smsCode = ''
    form.showSMSCodeValidate = false
  }

  const validateSmsCode = () =>
    run(async () => {
      setLog(screen.name, 'smsRegistration', { action_type: 'smsRegistration' })
      if (!(await readAndAgreePopup())) return
      umengOnEventWithLabel('registerPage_nextButton', '在注册页面下，点击【注册】按钮')
      const { statusCode } = await withSpinner(checkCode(form.validatePhone.smsCode))
      if (statusCode === RegisterStatus.wrongCode) toastShow('验证码错误')
      // She may have left while the check was running, and then a late success must not pull her
      // to the next screen.
      if (statusCode === RegisterStatus.done && screen.isAlive()) await goOn()
    })

  function signIn() {
    const cellphone = form.validatePhone.cellphone && form.getSubmitCellphone()
    // isRegister holds the outcome of the latest code request. Unless that found the number
    // registered, the typed number and area code go along to sign-in.
    if (!request.isRegister.value) return signInDirectly({ cellphone, areaCode: form.areaCode })
    const label = '在注册页面下，点击【已注册？直接登录】按钮'
    umengOnEventWithLabel('registerPage_registeredDirectLogin', label)
    return restart('signin')
  }

  return { ...request, isChecking, validateSmsCode, signIn }
}

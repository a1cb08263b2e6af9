/*
 * Holds the sign-in form and its actions: signing in by password, entering the demonstration,
 * registering, and choosing an area code or a server line. login checks the fields and the consent
 * before signInByHand sends anything. The area code and the account may be handed over by the
 * screen that led here, with stored values as the fallback. Both kinds of sign-in go through the
 * same useSave run.
 */
import { reactive, ref, shallowRef } from 'vue'
import { INTERNATIONALCODES, MAINLAND_CODE } from '@/foundation/core/constants/internationalCodes'
import { prodDomainList } from '@/foundation/core/domains'
import { isRefused } from '@/foundation/core/http'
import { umengOnEventWithLabel, umengOnEventWithParameters } from '@/foundation/core/log'
import { passwordDigest } from '@/foundation/core/password'
import {
  go,
  toastShow,
  keyboardHide,
  showAlert,
  toastHint,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { chooseOne, showMenu } from '@/foundation/widgets'
import { readAndAgreePopup } from '../consent/consent'
import { chosenServerLine, takeServerLine } from '@/foundation/session/serverLines'
import { logining, registrationState } from '@/foundation/session/signIn'
import { setStatusBarColor } from '@/foundation/plugins/statusBar'
import { lastAreaCode, storageService } from '@/foundation/session/storageService'
import { signInToExperience } from './experience'

function useAreaCode(given?: string) {
  // The stored code has no plus sign, so '86' is compared as '+86'. A value that is not in the
  // list falls back to the mainland code.
  const stored = INTERNATIONALCODES.find(({ code }) => code === `+${lastAreaCode.value}`)
  // A code passed by the previous screen wins over the remembered one.
  const areaCode = ref(given ?? (stored ?? MAINLAND_CODE).code)

  async function chooseAreaCode() {
    const region = await chooseOne({
      title: '选择国家或地区',
      items: INTERNATIONALCODES,
      key: ({ code }) => code,
      text: ({ text }) => text,
      note: ({ code }) => code,
      selected: areaCode.value,
    })
    // Without a pick the former code stays.
    if (region) areaCode.value = region.code
  }

  return { areaCode, chooseAreaCode }
}

function useServerLine() {
  // A shallow ref keeps the line as the plain object it is. A deep one would hand back a proxy,
  // which is never identical to the list entry, and the check mark below would be lost.
  const userSelectDomain = shallowRef(chosenServerLine())

  async function openSelectDomainPopover(tap: Event) {
    const chosen = await showMenu(
      tap,
      prodDomainList.map((line) => ({
        line,
        text: line.lineName,
        checked: line === userSelectDomain.value,
      })),
    )
    if (!chosen) return
    // The line is applied first and then shown as chosen; closing the menu without a pick does
    // neither.
    takeServerLine(chosen.line)
    userSelectDomain.value = chosen.line
  }

  return { userSelectDomain, openSelectDomainPopover }
}

export function useSignIn() {
  const { params, onEnter } = useScreen<'signin'>()
  const userModel = reactive({
    userName: params.cellphone || storageService.getAccount(),
    password: '',
  })
  const { areaCode, chooseAreaCode } = useAreaCode(params.areaCode)

  onEnter(() => setStatusBarColor('#18C3C4'))
  // The registration flow can send her here because her number is already taken, and this tells
  // her why.
  if (params.isSignIn) toastShow('该手机号已经注册，请直接登录')

  const { run } = useSave()

  async function signInByHand() {
    // Remembered before the request goes out, so the choice survives a failed sign-in.
    lastAreaCode.value = areaCode.value.slice(1)
    umengOnEventWithLabel('loginPage_loginButton', '登录页登录按钮')
    umengOnEventWithParameters('loginPage_behavior', { actionType: 'click_login' })
    try {
      await withSpinner(logining(userModel.userName.trim(), passwordDigest(userModel.password)))
    } catch (error) {
      // A refusal empties the password but keeps the user name for the next try. Other errors
      // leave both and pass on.
      if (!isRefused(error)) throw error
      userModel.password = ''
      void showAlert(error.message, { title: '登录失败' })
    }
  }

  function register() {
    umengOnEventWithLabel(
      'loginPage_immediatelyRegister',
      '在登录页面下，点击【未注册？立即注册】按钮',
    )
    umengOnEventWithLabel(
      'registerPage_immediatelyRegister',
      '点击【未注册？立即注册】按钮，进入【注册页面】',
    )
    return go(registrationState())
  }

  // The cheap checks come first, so the consent popup does not appear over an incomplete form. The
  // name is trimmed before it is judged, the password is not: a single space counts as a password.
  async function login() {
    keyboardHide()
    if (!userModel.userName.trim()) return toastHint('请输入手机号或帐号')
    if (!userModel.password) return toastHint('请输入密码')
    if (await readAndAgreePopup()) await run(signInByHand)
  }

  return {
    userModel,
    areaCode,
    chooseAreaCode,
    register,
    login,
    tiyanLogin: () => run(signInToExperience),
    ...useServerLine(),
  }
}

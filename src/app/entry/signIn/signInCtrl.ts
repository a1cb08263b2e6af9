import { computed, reactive, ref, shallowRef } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { INTERNATIONALCODES, MAINLAND_CODE } from '@/foundation/core/constants/internationalCodes'
import { prodDomainList } from '@/foundation/core/domains'
import { localStore } from '@/foundation/core/keyValueStore'
import { setLog, umengOnEventWithLabel, umengOnEventWithParameters } from '@/foundation/core/log'
import { passwordDigest } from '@/foundation/core/password'
import {
  currentState,
  keyboardHide,
  showAlert,
  toastHint,
  useSave,
  useScreen,
} from '@/foundation/platform'
import { chooseOne, showMenu } from '@/foundation/widgets'
import { readAndAgreePopup, setReadAndAgree } from '../consent/consent'
import { chosenServerLine, takeServerLine } from '@/foundation/session/serverLines'
import { isRefusal, logining, logInToExperience } from '@/foundation/session/signIn'
import { setStatusBarColor } from '../statusBar'
import { storageService } from '@/foundation/session/storageService'

function useAreaCode(given?: string) {
  const stored = INTERNATIONALCODES.find(({ code }) => code === `+${localStore.get('areaCode')}`)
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
    if (region) areaCode.value = region.code
  }

  return { areaCode, chooseAreaCode }
}

function useServerLine() {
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
    takeServerLine(chosen.line)
    userSelectDomain.value = chosen.line
  }

  return { userSelectDomain, openSelectDomainPopover }
}

export function useSignIn() {
  const { params, onEnter } = useScreen<'signin'>()
  const userModel = reactive({
    userName: params.cellphone ?? storageService.getAccount(),
    password: '',
  })
  const { areaCode, chooseAreaCode } = useAreaCode(params.areaCode)
  const isAgreed = computed({ get: () => AppContext.isReadAndAgree, set: setReadAndAgree })

  onEnter(() => {
    setStatusBarColor('#18C3C4')
    // Consent must be the user's own act, so the box is never found ticked.
    if (isAgreed.value) isAgreed.value = false
  })

  const { saving, run } = useSave()
  const lastTapped = ref<'login' | 'experience'>()
  const underWay = computed(() => (saving.value ? lastTapped.value : undefined))

  function attempt(way: 'login' | 'experience', signIn: () => Promise<void>) {
    return run(() => {
      lastTapped.value = way
      return signIn()
    })
  }

  async function signInByHand() {
    localStore.set('areaCode', areaCode.value.slice(1))
    umengOnEventWithLabel('loginPage_loginButton', '登录页登录按钮')
    umengOnEventWithParameters('loginPage_behavior', { actionType: 'click_login' })
    try {
      await logining(userModel.userName.trim(), passwordDigest(userModel.password))
    } catch (error) {
      if (!isRefusal(error)) throw error
      userModel.password = ''
      void showAlert(error.message, { title: '登录失败' })
    }
  }

  async function signInToExperience() {
    umengOnEventWithParameters('loginPage_behavior', { actionType: 'click_experience' })
    setLog(currentState(), 'goExperience', { action_type: 'homepage_Experience' })
    try {
      await logInToExperience()
    } catch (error) {
      if (!isRefusal(error)) throw error
      void showAlert('体验帐号登录失败')
    }
    umengOnEventWithLabel('loginPage_tiyanButton', '登录页体验按钮')
  }

  async function login() {
    keyboardHide()
    if (!userModel.userName.trim()) return toastHint('请输入手机号或帐号')
    if (!userModel.password) return toastHint('请输入密码')
    if (await readAndAgreePopup()) await attempt('login', signInByHand)
  }

  return {
    userModel,
    areaCode,
    chooseAreaCode,
    isAgreed,
    underWay,
    login,
    tiyanLogin: () => attempt('experience', signInToExperience),
    ...useServerLine(),
  }
}

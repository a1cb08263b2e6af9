/*
 * Registers a user by the number that her carrier vouches for, with the ordinary `register` screen
 * as the way out. `prepare` settles consent, checks the carrier's service and dresses its page;
 * only then does `loginAuth` open that page and trade the resulting token for a number. That
 * number decides between signing in and filling in the registration.
 */
import { AppContext } from '@/foundation/core/appContext'
import { helpDocumentsLoaded } from '@/foundation/core/commonDataInterface/publishedConfig'
import { device } from '@/foundation/core/device'
import { setLog } from '@/foundation/core/log'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { currentState, go, restart, toastShow, useSave, whileHere } from '@/foundation/platform'
import { type OneClickLoginPlugin, quietly } from '@/foundation/plugins'
import { hasOnceAgreed, readAndAgreePopup } from '../consent/consent'
import { verifyLoginToken } from './api'
import { type AgreementLinks, lookOnAndroid, lookOnIOS } from './authPageLook'
import { CarrierCode, oneClickLoginInit, oneClickService, readAnswer } from './oneClickLogin'

async function agreementLinks(): Promise<AgreementLinks> {
  await whileHere(helpDocumentsLoaded().catch(() => undefined))
  // Each link falls back by itself: if only the privacy document is missing from the list, the
  // terms keep their published address.
  const linkOf = (key: string, usualPage: string) =>
    ServerConfig.helpDocumentListUrl.find((document) => document.key === key)?.url ??
    `${ServerConfig.officialWebsite}/help/${usualPage}.html`
  return {
    terms: linkOf('HELP_TAVREL_TERMS', 'terms'),
    privacy: linkOf('HELP_TAVREL_POLICY', 'privacy'),
  }
}

async function getPhoneNumberByLoginToken(loginToken: string) {
  const number = await whileHere(verifyLoginToken(loginToken))
  if (!number) return toastShow('一键注册失败,请尝试其他注册方式')
  setLog(currentState(), 'phoneRegistration', { action_type: 'phoneRegistration' })
  // A number that has an account already is taken to sign-in with the number filled in, not
  // registered again.
  if (number.hasRegister) await restart('signin', { cellphone: number.phone, isSignIn: true })
  else await go('registerInfo', { phoneNumber: number.phone, type: 'oneClickRegistration' })
}

async function prepareAuthPage(service: OneClickLoginPlugin) {
  const links = await agreementLinks()
  // iOS is done once the look is set; closing a leftover page is a step for Android alone.
  if (device.platform === 'ios') return quietly(service.setAuthPageLook(lookOnIOS(links)))
  await quietly(service.setAuthPageLook(lookOnAndroid(links)))
  // A page that was left by the Home key would keep the next one from opening.
  await quietly(service.closeAuthPage())
}

async function loginAuth(service: OneClickLoginPlugin) {
  const answer = await quietly(service.loginAuth(true))
  // An answer that is no JSON record yields no code, so none of the branches below runs and the
  // user is told nothing. The same holds for codes not listed here.
  const { code, content } = readAnswer(answer)
  if (code === CarrierCode.authorised) await getPhoneNumberByLoginToken(String(content))
  if (code === CarrierCode.notAuthorised) toastShow(`登录鉴权失败，请选择其他登录方式${answer}`)
  if (code === CarrierCode.noMobileData) toastShow('请开启移动数据')
}

export function useOneClick() {
  const { saving: isPreparing, run } = useSave()
  const goRegistered = () => go('register')

  async function prepare() {
    // Refused consent ends the attempt before the carrier's service is touched, and leaves her on
    // this screen.
    if (!hasOnceAgreed() && !(await readAndAgreePopup())) return undefined
    const service = oneClickService()
    // A flag that is already true spares the check; otherwise it is made now. A platform without
    // the service skips both and goes to `register` without the toast.
    if (service && (AppContext.oneClickLoginFlag || (await oneClickLoginInit()))) {
      await prepareAuthPage(service)
      return service
    }
    if (service) toastShow('本机号码获取失败！')
    await goRegistered()
    return undefined
  }

  /** The page itself is not waited for under the lock: it may never answer. */
  async function oneClickRegistered() {
    const service = await run(prepare)
    if (service) await loginAuth(service)
  }

  return { isPreparing, oneClickRegistered, goRegistered }
}

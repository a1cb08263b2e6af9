/*
 * Runs the reset of the company's data, from picking what to clear to signing out. Consent comes
 * first: `confirmDel` records it, and both `confirmResetSys` and `canReset` stop without it. Then
 * a code is sent by SMS, and `canReset` checks the form, asks once more and resets. The steps
 * share `deleteItem`, which becomes the form that is sent.
 */
import { reactive, ref, watch } from 'vue'
import { StatusCode } from '@/foundation/core/http'
import {
  defineWindow,
  showAlert,
  showConfirm,
  toastShow,
  useLoad,
  useSave,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { useSmsCountdown } from '@/foundation/services/verification/useSmsCountdown'
import { signOut } from '@/foundation/session/signOut'
import { getOwnAccount } from '../account/api'
import { checkReset, getRegistrantPhone, getSmsForReset, resetSystem } from './api'
import type { ResetForm } from './types'

const NOT_THE_REGISTRANT = 3
const buttons = ['取消', '确认'] as const

const askForConsent = defineWindow(() => import('./TypedConsent.vue'))
const makeWait = defineWindow(() => import('./ResetWait.vue'))

/**
 * Fetches both numbers at once: the masked one to show, her own to request the code with. If
 * either call fails, there is no result.
 */
async function getPhones() {
  const [masked, { cellphone }] = await Promise.all([getRegistrantPhone(), getOwnAccount()])
  return { masked, own: cellphone }
}

export function useResetSystem() {
  const { data: phones } = useLoad(getPhones)
  const deleteItem = reactive<ResetForm>({
    businessRecord: true,
    goods: false,
    client: false,
    supplier: false,
    goodsDelConfirm: false,
    confirmInput: '',
    smsCode: '',
  })
  const showSMSCodeValidate = ref(false)
  const countdown = useSmsCountdown()
  const { saving, run } = useSave()

  const clearsRegisters = () => deleteItem.goods || deleteItem.client || deleteItem.supplier
  // The getter yields one boolean, so this runs when the first register is ticked, not again when
  // a second one joins it.
  watch(clearsRegisters, (clears) => clears && (deleteItem.businessRecord = true))

  async function confirmDel(isOn?: boolean) {
    const typed = isOn ? await askForConsent() : undefined
    // Only the exact text counts as consent. Switching off or closing without an answer gives
    // undefined, which withdraws consent without the alert below.
    deleteItem.goodsDelConfirm = typed === '确认清除'
    if (typed !== undefined && !deleteItem.goodsDelConfirm)
      await showAlert('输入错误，请重新选择！')
  }

  function hasConsent() {
    if (!deleteItem.goodsDelConfirm) toastShow('请选择带红色星号的选项！')
    return deleteItem.goodsDelConfirm
  }

  async function getValidateSMS() {
    // Uses the phones already loaded, and asks again only if the first load has brought nothing so
    // far.
    const { masked, own } = (phones.value ??= await whileHere(getPhones()))
    if (!(await showConfirm(`验证码将发送至号码\n${masked}`, { buttons: ['取消', '好'] }))) return
    const { statusCode, content } = await withSpinner(getSmsForReset(own))
    // The code field appears and the countdown starts only once the request has succeeded, so a
    // refused one can be repeated at once.
    if (statusCode === StatusCode.success) {
      showSMSCodeValidate.value = true
      countdown.start()
    } else if (statusCode === NOT_THE_REGISTRANT) {
      await showAlert('您的手机号和注册人手机号不一致，只有注册人本人才能使用系统重置功能.')
    } else await showAlert(content || '重置失败,请尝试重新进行重置')
  }

  async function confirmResetSys() {
    // `makeWait` opens only after consent, and the code is requested only if that window answers
    // with something truthy.
    if (hasConsent() && (await makeWait())) await getValidateSMS()
  }

  async function passesCheck(form: ResetForm) {
    const { statusCode, content } = await whileHere(checkReset(form))
    // A failure is a warning here: its text becomes a question, and her answer decides. Codes
    // other than failure and success stop the reset.
    if (statusCode === StatusCode.failure) return showConfirm(content ?? '', { buttons })
    return statusCode === StatusCode.success
  }

  const canReset = () =>
    hasConsent() &&
    run(async (ticket) => {
      // Pads a short code with zeros on the left, so "42" is sent as "0042". The check and the
      // reset get this same copy, whatever is typed meanwhile.
      const form = { ...deleteItem, smsCode: deleteItem.smsCode.padStart(4, '0') }
      const question = '清除的数据将无法恢复！\n确认是否清除？\n一天最多重置系统3次，'
      if (!(await passesCheck(form))) return
      if (!(await showConfirm(question, { buttons, danger: true }))) return
      // If the reset is rejected, neither the notice nor the sign-out below is reached, and she
      // stays signed in.
      await withSpinner(resetSystem(form, ticket))
      await showAlert('系统重置中，重置过程中登录会显示账号已注销，请稍后几分钟再重试')
      await signOut()
    })

  return {
    phones,
    deleteItem,
    clearsRegisters,
    showSMSCodeValidate,
    countdown,
    saving,
    confirmDel,
    confirmResetSys,
    getValidateSMS,
    canReset,
  }
}

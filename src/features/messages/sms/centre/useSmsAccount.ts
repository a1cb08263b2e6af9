/*
 * Checks and saves the signature and the low-balance warning of the SMS account. Both ways of
 * saving end in setSmsAccountInfo, which sends the whole account with the edited warning fields
 * and puts the answer in its place. Since either save carries both parts, the warning fields are
 * checked even when only the signature is being changed.
 */
import { isValidCellPhoneNo } from '@/foundation/core/text/validation'
import { showPrompt, toastShow, useSave } from '@/foundation/platform'
import { hasKeyWord, isSignature, SIGNATURE_RULE } from '../../rules/smsText'
import { saveSmsAccount } from '../api'
import type { SmsCentre } from './smsCentreCtrl'

/** The signature and the warning settings, which are saved together and edited apart. */
export function useSmsAccount({ account, catalogue, warning }: SmsCentre) {
  const { saving, run } = useSave()
  const { edited, markSaved } = warning

  /** What is wrong with the warning settings. A field that will not do is emptied. */
  function problemOfWarning(): string | undefined {
    const { alertRemainTimes, emergencyMobile } = edited
    if (!alertRemainTimes.trim()) return '短信预警条数不能为空'
    // Digits alone pass, with spaces around them ignored: " 50 " is accepted, while "5.5" and "-3"
    // empty the field.
    if (!/^\d+$/.test(alertRemainTimes.trim())) {
      edited.alertRemainTimes = ''
      return '短信预警条数请输入正整数'
    }
    if (isValidCellPhoneNo(emergencyMobile)) return undefined
    edited.emergencyMobile = ''
    return '请输入正确的手机号码'
  }

  const problemOfSignature = (signName: string) => {
    const keyWords = catalogue.data.value?.document.keyWords
    if (!isSignature(signName)) return SIGNATURE_RULE
    return keyWords && hasKeyWord(signName, keyWords) ? '签名包含非法字符' : undefined
  }

  async function setSmsAccountInfo(signName: string) {
    const { data } = account
    // Until the account has been read there is nothing to build the full record from, so nothing
    // is sent.
    if (!data.value) return
    const { alertRemainTimes, emergencyMobile } = edited
    data.value = await saveSmsAccount(data.value, {
      ...data.value,
      signName,
      emergencyMobile,
      alertRemainTimes: Number(alertRemainTimes),
    })
    // The watcher on the account fires only when a value changes. If 50 was stored and "050"
    // typed, the number is still 50, so the edits have to be marked as saved here.
    markSaved()
    toastShow('保存成功', { duration: 'short' })
  }

  function saveWarning() {
    const signName = account.data.value?.signName ?? ''
    // The warning's problem is told first. The missing signature comes up once the warning fields
    // are in order.
    const problem = problemOfWarning() ?? (signName ? undefined : '短信签名不能为空')
    return problem ? toastShow(problem) : run(() => setSmsAccountInfo(signName))
  }

  const showSignaturePopup = () =>
    showPrompt('设置短信签名', {
      defaultText: account.data.value?.signName,
      maxlength: 8,
      check: (signName) => problemOfWarning() ?? problemOfSignature(signName),
      save: (signName) => run(() => setSmsAccountInfo(signName).then(() => true)),
    })

  return { edited, saving, saveWarning, showSignaturePopup }
}

/*
 * Holds the entry of a withdrawal through its two steps. First a typed picture code earns an SMS;
 * then the SMS code, together with that picture code, applies for the money. Both steps pass the
 * same check, and the flags between them tell the window whether a code was sent or refused.
 */
import { reactive, ref } from 'vue'
import { hasStatusCode } from '@/foundation/core/http'
import { showAlert, toastShow, useSave, withSpinner } from '@/foundation/platform'
import type { PictureCode } from '@/foundation/services/verification/usePictureCode'
import { useSmsCountdown } from '@/foundation/services/verification/useSmsCountdown'
import { applyCash, sendWithdrawalCode } from '../proxyApi'
import { CASH_STATUS, type ProxyAccount, type WithdrawalRequest } from '../proxyTypes'
import { findWithdrawalProblem } from '../rules/withdrawals'

/** A withdrawal being entered. It is the screen's, so fields and count-down outlive the window. */
export function useWithdrawal() {
  // The picture code is left out because it belongs to the PictureCode that the window passes to
  // both steps.
  const cashConfig = reactive<Omit<WithdrawalRequest, 'verifyCode'>>({
    cashAccount: '',
    cashName: '',
    smsCode: '',
  })
  const countdown = useSmsCountdown()
  const wasCodeSent = ref(false)
  const wasCodeRefused = ref(false)
  /** The picture code that got her the SMS. Its field is empty when the window opens again. */
  let acceptedPicture = ''
  const { saving, ticket, run } = useSave()

  // Faults of the account or the entry come first, and the caller's own problem counts only when
  // there is none. With both a fault and an empty picture code, the toast names the fault. False
  // as the last problem means that the caller has nothing to object to.
  function check(account: ProxyAccount, lastProblem: string | false): boolean {
    const problem = findWithdrawalProblem(account, cashConfig) ?? lastProblem
    if (problem) toastShow(problem)
    return !problem
  }

  async function getValidateSMS(account: ProxyAccount, pictureCode: PictureCode) {
    const verifyCode = pictureCode.typed.trim()
    // The && yields the message for an empty code and false for a typed one, which is the form
    // check expects.
    if (!check(account, !verifyCode && '请输入图片验证码！')) return
    try {
      await withSpinner(sendWithdrawalCode(verifyCode))
    } catch (error) {
      // The SMS could not be sent, which is not the picture code's fault: the user is told, and
      // the picture is not renewed.
      if (hasStatusCode(error, CASH_STATUS.notSent)) {
        return showAlert(error.message, { title: '出错了' })
      }
      // A wrong picture code is used up, so a new picture is fetched without waiting. The error
      // still goes on to the caller.
      if (hasStatusCode(error, CASH_STATUS.wrongCode)) void pictureCode.renew()
      throw error
    }
    // Reached only once the SMS was sent, so a refused picture code does not replace the accepted
    // one.
    acceptedPicture = verifyCode
    wasCodeSent.value = true
    wasCodeRefused.value = false
    countdown.start()
  }

  /** Tells whether the withdrawal was applied for. */
  const doWithdraw = (account: ProxyAccount, pictureCode: PictureCode) =>
    run(async (ticket) => {
      const smsCode = cashConfig.smsCode.trim()
      // The hint depends on the step reached: enter the code if one was sent, otherwise ask for
      // one first.
      const missingCode = wasCodeSent.value ? '请输入短信验证码！' : '请先获取短信验证码！'
      if (!check(account, !smsCode && missingCode)) return false
      // Texts are trimmed only in the request, and the fields keep what was typed. If the picture
      // field is empty, the code that earned the SMS is sent in its place.
      const request = {
        cashAccount: cashConfig.cashAccount.trim(),
        cashName: cashConfig.cashName.trim(),
        amount: cashConfig.amount,
        verifyCode: pictureCode.typed.trim() || acceptedPicture,
        smsCode,
      }
      try {
        await withSpinner(applyCash(request, ticket))
      } catch (error) {
        // The SMS code is emptied so that the same one is not sent twice. Payee and amount stay,
        // and the user need not type them again.
        if (hasStatusCode(error, CASH_STATUS.wrongCode)) {
          void pictureCode.reload()
          cashConfig.smsCode = ''
          wasCodeRefused.value = true
        }
        throw error
      }
      // The payee stays for the next time.
      Object.assign(cashConfig, { amount: undefined, smsCode: '' })
      // The codes of this withdrawal are spent. With the flag back at false, the next one is told
      // to get a new SMS first.
      wasCodeSent.value = wasCodeRefused.value = false
      return true
    })

  return {
    cashConfig,
    countdown,
    wasCodeSent,
    wasCodeRefused,
    saving,
    ticket,
    getValidateSMS,
    doWithdraw,
  }
}

export type WithdrawalForm = ReturnType<typeof useWithdrawal>

/*
 * Leads a user who forgot her password from picture code to SMS code to the `resetPassword`
 * screen. `getValidateSMS` sends the number with the picture code and keeps that code once it is
 * accepted; `validateSmsCode` sends it again beside the SMS code. Both go through the same `run`,
 * whose state the screen gets as `isAsking`.
 */
import { watch } from 'vue'
import { go, showAlert, toastShow, useSave, useScreen, withSpinner } from '@/foundation/platform'
import { usePictureCode } from '@/foundation/services/verification/usePictureCode'
import { usePhoneForm } from '../phoneForm/usePhoneForm'
import { askForRecoveryCode, checkRecoveryCode, RecoveryStatus } from './api'

const CODE_LENGTH = 4

export function useFindPassword() {
  const screen = useScreen()
  const form = usePhoneForm(() => '获取短信验证码')
  const picture = usePictureCode()
  const { saving: isAsking, run } = useSave()
  /** The picture code with which the SMS code was asked for. Its field is emptied for the next one. */
  let acceptedPicture = ''

  // A short SMS code is filled up with zeros in front, '42' to '0042'. Empty prefix and SMS code
  // become undefined.
  function asTyped() {
    const { cellphone, pre, smsCode } = form.validatePhone
    return {
      cellphone,
      pre: pre || undefined,
      verifyCode: picture.typed,
      smsCode: smsCode ? smsCode.padStart(CODE_LENGTH, '0') : undefined,
    }
  }

  async function leadToRegistration() {
    await showAlert('该手机号尚未注册过，请先注册')
    const { pre, cellphone } = form.validatePhone
    await screen.replace('register', {
      phonePre: { pre: pre || null, areaCode: form.areaCode, cellphone },
    })
  }

  const getValidateSMS = () =>
    run(async () => {
      if (!picture.typed) return toastShow('请输入图形验证码')
      // The number goes out with its prefix here, unlike in `validateSmsCode`. Being a snapshot,
      // `sent` still holds the code that was really submitted if the field changes during the
      // request.
      const sent = { ...asTyped(), cellphone: form.getSubmitCellphone() }
      const { statusCode, content } = await askForRecoveryCode(sent)
      // She may have left during the request; no message or change of screen may follow then.
      if (!screen.isAlive()) return
      if (statusCode === RecoveryStatus.done) {
        acceptedPicture = sent.verifyCode
        return form.codeWasSent()
      }
      // An unregistered number is no fault of the picture code, so this case leaves before the
      // renewal below.
      if (statusCode === RecoveryStatus.notRegistered) return leadToRegistration()
      toastShow(content || '验证码发送失败，请重试')
      await picture.renew()
    })

  // The picture that got her the last code will not get her another.
  watch(
    () => form.countdown.isRunning,
    (isRunning) => isRunning || picture.renew(),
  )

  const validateSmsCode = () =>
    run(async () => {
      // `picture.typed` may by now belong to a newer picture, so the accepted code takes its
      // place.
      const sent = { ...asTyped(), verifyCode: acceptedPicture }
      const { statusCode } = await withSpinner(checkRecoveryCode(sent))
      if (statusCode === RecoveryStatus.wrongCode) toastShow('验证码不正确，请重新输入')
      if (statusCode === RecoveryStatus.done && screen.isAlive()) await go('resetPassword')
    })

  return { form, picture, isAsking, getValidateSMS, validateSmsCode }
}

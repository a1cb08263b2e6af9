/*
 * Runs the exchange of a text message code for one phone number: send requests the code and starts
 * the countdown, confirm hands in what was typed. Both go through the same useSave runner and
 * share the state that the form shows.
 */
import { reactive, ref, watch } from 'vue'
import { type Envelope, StatusCode } from '@/foundation/core/http'
import { showAlert, toastShow, useSave, withSpinner } from '@/foundation/platform'
import { useSmsCountdown } from '@/foundation/services/verification/useSmsCountdown'

const WRONG_CODE = 2
const ERROR = 3

/** One number's part of a change: a code is asked for, and typed in. */
export function useSmsStep(renewPicture?: () => unknown) {
  const countdown = useSmsCountdown()
  const isSent = ref(false)
  const code = ref('')
  const isWrong = ref(false)
  const { run } = useSave()
  // Typing again clears the mark left by a rejected code.
  watch(code, () => (isWrong.value = false))

  const send = (request: () => Promise<Envelope>) =>
    run(async () => {
      const { statusCode, content } = await withSpinner(request())
      if (statusCode === StatusCode.success) {
        countdown.start()
        isSent.value = true
      } else if (statusCode === WRONG_CODE) {
        toastShow(content ?? '图片验证码不正确')
      } else if (statusCode === ERROR) {
        // The picture is renewed before the alert, so a new one is already requested while the
        // message stands.
        renewPicture?.()
        await showAlert(content ?? '', { title: '出错了' })
      }
    })

  /** Gives the reply when the code was accepted. */
  const confirm = <Payload>(request: (code: string) => Promise<Envelope<Payload>>) =>
    run(async () => {
      const reply = await withSpinner(request(code.value))
      if (reply.statusCode === StatusCode.success) return reply
      toastShow(reply.content ?? '操作失败')
      // Other failures show a message but do not mark the code as wrong.
      isWrong.value = reply.statusCode === WRONG_CODE
      if (isWrong.value) renewPicture?.()
      return undefined
    })

  // Wrapping in reactive unwraps the refs, so callers read `step.code` without `.value`.
  return reactive({ countdown, isSent, code, isWrong, send, confirm })
}

export type SmsStep = ReturnType<typeof useSmsStep>

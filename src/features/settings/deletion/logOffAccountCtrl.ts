/*
 * Runs the screen on which a user requests the deletion of the account or withdraws that request.
 * Loading the stored request comes first, and its watcher fetches the phone number and fills in
 * the reason. A code needs a reason, and submitting needs both reason and code and then a
 * confirmation. Submitting and withdrawing reload the request afterwards, and its state decides
 * `isSubmitted` and `isBarred`.
 */
import { computed, nextTick, reactive, ref, watch } from 'vue'
import {
  reportFailure,
  showConfirm,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { useSmsCountdown } from '@/foundation/services/verification/useSmsCountdown'
import { useForm } from '@/foundation/widgets'
import {
  getLogoutState,
  getOwnPhone,
  getSmsForLogout,
  submitDeletion,
  withdrawDeletion,
} from './api'
import { DeletionState } from './types'

/** Each with its plain and its highlighted part. */
export const WARNINGS = [
  ['1、您的账号将于72小时后自动注销，72小时内可撤销操作。', ''],
  [
    '2、账号注销具有不可逆转和不可撤销性，账号一旦注销完成，将无法恢复。',
    '您在注销后就无法以相同的手机号码重新注册系统。',
  ],
  ['', '3、注销的主账号后，子账号跟着一起注销并清除系统里面所有数据。'],
] as const

const buttons = ['取消', '确认'] as const

export function useLogOffAccount() {
  const { back } = useScreen()
  // The screen tells its own problems: in a form that is never checked, the fields stay silent.
  useForm()
  const request = useLoad(getLogoutState)
  const cellphone = ref('')
  const loadPhone = async () => (cellphone.value = await getOwnPhone())
  const typed = reactive({ reason: '', smsCode: '' })
  const prompts = reactive({ reason: false, smsCode: false })
  const countdown = useSmsCountdown('获取验证码')
  const { saving, run } = useSave()
  const state = computed(() => request.data.value?.state)

  // A withdrawn request has no say in the form: it is loaded again after a wrong code.
  watch(request.data, async (stored, before) => {
    // The number is fetched only while it is missing, so a failed attempt is repeated with the
    // next loaded request. Its failure is reported here and does not stop the lines below.
    if (!cellphone.value) loadPhone().catch(reportFailure)
    // A stored reason replaces the typed one, but an empty one does not: with nothing stored, a
    // typed "moving" stays.
    if (stored?.state !== DeletionState.withdrawn) typed.reason = stored?.reason || typed.reason
    else if (before?.state === DeletionState.submitted) {
      typed.reason = ''
      // Emptying the reason makes the watcher below raise its prompt. That watcher runs before
      // `nextTick` resolves, so the prompt can be lowered only after the wait.
      await nextTick()
      prompts.reason = false
    }
  })
  // Emptying a field raises its prompt and typing lowers it. Spaces count as text here, though the
  // checks for a code and for submitting trim the reason.
  for (const name of ['reason', 'smsCode'] as const) {
    watch(
      () => typed[name],
      (text) => (prompts[name] = !text),
    )
  }

  async function getValidateSMS() {
    if (!typed.reason.trim()) return toastShow('请填写注销原因')
    // A phone number that has not arrived yet is fetched now, and if that fails no code is
    // requested.
    const phone = cellphone.value || (await whileHere(loadPhone()))
    const message = await withSpinner(getSmsForLogout(phone, typed.reason))
    toastShow(message || '验证码发送成功', { position: 'center' })
    // Reached only after an accepted reply, so a failed request starts no countdown.
    countdown.start()
  }

  function toLogOutAccount() {
    prompts.reason = !typed.reason.trim()
    // One prompt at a time: with both fields empty only the reason is asked for, and the code's
    // turn comes once the reason is there.
    prompts.smsCode = !prompts.reason && !typed.smsCode
    if (prompts.reason || prompts.smsCode) return
    return run(async () => {
      const points = WARNINGS.map((parts) => parts.join('')).join('\n')
      if (!(await showConfirm(points, { title: '是否注销账号？', buttons, danger: true }))) return
      // Also after a failure, here and below: the answer alone may be lost.
      await submitDeletion(typed).finally(request.reload)
      toastShow('注销提交成功!', { duration: 'short' })
    })
  }

  const cancelLogOffAccount = () =>
    run(async () => {
      if (!(await showConfirm('是否撤回注销？撤回注销后可再次提交注销。', { buttons }))) return
      // `finally` waits for the reload and then passes on the message or the error, so a failed
      // withdrawal skips the toast and the way back.
      const message = await withdrawDeletion().finally(request.reload)
      toastShow(message || '操作成功!', { duration: 'short' })
      await back()
    })

  return {
    request,
    cellphone,
    typed,
    prompts,
    countdown,
    saving,
    isSubmitted: computed(() => state.value === DeletionState.submitted),
    isBarred: computed(() => state.value === DeletionState.barred),
    getValidateSMS,
    toLogOutAccount,
    cancelLogOffAccount,
  }
}

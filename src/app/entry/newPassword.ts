import { ref } from 'vue'
import { passwordDigest } from '@/foundation/core/password'
import { validatePassword } from '@/foundation/core/text/validation'
import { toastShow } from '@/foundation/platform'
import { useForm } from '@/foundation/widgets'

export const PASSWORD_RULE = '8-20位，须包含大小写字母、数字和特殊字符'

/** The password that a screen lets the user choose in a `PasswordField`. */
export function useNewPassword() {
  // The rules are told in a toast. As part of a form that is never checked, the field stays silent.
  useForm()
  const password = ref('')

  /** Its digest, if it keeps the rules. One that does not is told of and emptied. */
  function takePassword(): string | undefined {
    const { valid, message } = validatePassword(password.value)
    if (valid) return passwordDigest(password.value)
    toastShow(message)
    password.value = ''
    return undefined
  }

  return { password, takePassword }
}

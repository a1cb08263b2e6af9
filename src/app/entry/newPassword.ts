import type { Ref } from 'vue'
import { passwordDigest } from '@/foundation/core/password'
import { validatePassword } from '@/foundation/core/text/validation'
import { toastShow } from '@/foundation/platform'

export const PASSWORD_RULE = '8-20位，须包含大小写字母、数字和特殊字符'

/** The digest of a password that keeps the rules. One that does not is told of and emptied. */
export function takeNewPassword(typed: Ref<string>): string | undefined {
  const { valid, message } = validatePassword(typed.value)
  if (valid) return passwordDigest(typed.value)
  toastShow(message)
  typed.value = ''
  return undefined
}

import { getFinalPassword, passwordDigest } from '@/foundation/core/password'
import { validatePassword } from '@/foundation/core/text/validation'
import { toastShow } from '@/foundation/platform'

/** The form in which a request carries the password; nothing when it will not do, of which the user is told. */
export async function finalPasswordOf(
  typed: string,
  repeated = typed,
): Promise<string | undefined> {
  const { valid, message } = validatePassword(typed)
  if (!valid || typed !== repeated) {
    toastShow(valid ? '两次填写的密码不一致' : message)
    return undefined
  }
  const final = await getFinalPassword(passwordDigest(typed))
  if (final.status === 1) return final.password
  if (final.message) toastShow(final.message)
  return undefined
}

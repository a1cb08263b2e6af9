interface PasswordVerdict {
  valid: boolean
  message: string
}

const REQUIRED_KINDS = [/[A-Z]/, /[a-z]/, /\d/, /[^A-Za-z\d]/]

/** Blanks at both ends do not count. */
export function validatePassword(password: string | null | undefined): PasswordVerdict {
  const text = password?.trim()
  if (!text) return { valid: false, message: '密码不能为空' }
  if (!/^\S{8,20}$/.test(text)) return { valid: false, message: '密码长度不合法，必须8-20位' }
  if (!REQUIRED_KINDS.every((kind) => kind.test(text))) {
    const message = '密码格式不正确,必须包含大小写字母、数字和特殊字符,并且长度为8-20位'
    return { valid: false, message }
  }
  return { valid: true, message: '密码格式正确' }
}

/** Without a dialling prefix the number must be a mainland one. */
export function isValidCellPhoneNo(
  number: string | number | null | undefined,
  prefix?: string | null,
  isNewRule = false,
): boolean {
  const text = String(number)
  if (!prefix) return /^1[3-9]\d{9}$/.test(text)
  return isNewRule ? /^0?\d{8,11}$/.test(text) : /^0?\d{8,10}$/.test(text)
}

const INVISIBLE = /[\u200b-\u200f\u202a-\u202e\u2060-\u2069]/g
const WRITTEN_MOBILE =
  /^\s*(?:\+86[\s-]*|(?:00)?86[\s-]+)?(1[3-9]\d)[\s-]?(\d{4})[\s-]?(\d{4})\s*(-?)\s*$/

/**
 * The digits of a mainland mobile number as contacts and chats write it, such as "+86 138-0013 8000",
 * often with invisible marks around. Any other text stays as it is: digits alone may be a device's
 * number that begins with 86. A last dash stays, too, as an extension may follow.
 */
export function plainCellphone(text: string): string {
  const parts = WRITTEN_MOBILE.exec(text.replace(INVISIBLE, ''))
  return parts ? parts.slice(1).join('') : text
}

/**
 * A number from the phone's contacts: without separators, and a mainland mobile number without its
 * "+86", as our records hold it.
 */
export const contactNumber = (written?: string | null) =>
  plainCellphone((written ?? '').replace(/[\s,-]/g, ''))

export const isEmail = (text: string) => /^\S+@\S+\.\S+$/.test(text)

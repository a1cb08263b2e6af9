import SparkMD5 from 'spark-md5'

const md5 = (text: string) => SparkMD5.hash(text).toUpperCase()

/** What the device may remember of a password. The typed text is neither kept nor sent. */
export const passwordDigest = md5

/** The stand-in's rule. Against a server with another rule, only `getFinalPassword` changes. */
export const standInPasswordForm = (digest: string) => md5(`corvio:${digest}`)

/** `status` 0 means that no form could be made, as when a server's rule needs a key that it lacks. */
type FinalPassword = { status: 1; password: string } | { status: 0; message?: string }

/** Turns a digest into the form in which requests carry a password. */
export async function getFinalPassword(digest: string): Promise<FinalPassword> {
  if (!/^[0-9A-F]{32}$/.test(digest)) return { status: 0, message: '请重新输入密码' }
  return { status: 1, password: standInPasswordForm(digest) }
}

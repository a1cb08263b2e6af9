import { diraServices, type Envelope, givenFields } from '@/foundation/core/http'

export const RecoveryStatus = { done: 1, wrongCode: 2, notRegistered: 3 } as const

interface RecoveryForm {
  cellphone: string
  /** Absent for the mainland. */
  pre?: string
  /** The picture code. */
  verifyCode: string
  smsCode?: string
}

/** `cellphone` has its prefix in front. */
export function askForRecoveryCode(form: RecoveryForm) {
  const params = { captcha: form.verifyCode }
  return diraServices.postEncode<Envelope>('/rePassSMSByM.ac', givenFields(form), { params })
}

/** `cellphone` is as typed. */
export const checkRecoveryCode = (form: RecoveryForm) =>
  diraServices.postEncode<Envelope>('/rePassValiSmsCode.ac', givenFields(form))

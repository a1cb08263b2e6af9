import {
  accepted,
  diraServices,
  type Envelope,
  type FormFields,
  type SaveTicket,
} from '@/foundation/core/http'
import type { ResetForm } from './types'

const post = (action: string, form: FormFields, ticket?: SaveTicket) =>
  diraServices.postEncode<Envelope>(`/admin/system/reset/${action}.ac`, form, { ticket })

/** The reply is the bare text. */
export const getRegistrantPhone = () =>
  diraServices.post<string>('/admin/pubuser/getRegisterUserMaskPhone.ac', undefined, {
    responseType: 'text',
  })

export const getSmsForReset = (regesterCellphone: string) =>
  post('getSmsForReset', { regesterCellphone })

/** Here a `statusCode` of 0 is a warning, which the user may pass. */
export const checkReset = (form: ResetForm) => post('needConformReset', { ...form })

export async function resetSystem(form: ResetForm, ticket: SaveTicket): Promise<void> {
  accepted(await post('resetConfirm', { ...form }, ticket))
}

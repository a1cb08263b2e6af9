import { contactNumber } from '@/foundation/core/text/validation'
import type { PhoneContact } from '../contacts'

/** Only Android tells the kinds of its numbers. They stay texts: a landline begins with 0. */
export function contactDetails({ mobile, record }: PhoneContact, isIOS: boolean) {
  if (isIOS) return { cellphone: mobile }
  const lastOf = (...types: string[]) =>
    contactNumber(record.phoneNumbers?.filter(({ type }) => types.includes(type)).pop()?.value)
  const [cellphone, phone] = [lastOf('mobile'), lastOf('home', 'work')]
  return {
    ...(cellphone && { cellphone }),
    ...(phone && { phone }),
    email: record.emails?.[0]?.value ?? '',
  }
}

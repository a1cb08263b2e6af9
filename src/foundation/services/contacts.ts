import { device } from '@/foundation/core/device'
import { contactNumber } from '@/foundation/core/text/validation'
import { pluginProxy, quietly, type Contact } from '@/foundation/plugins'
import { checkPermission } from './permissions'

export interface PhoneContact {
  /** Empty for a contact without a name. */
  name: string
  /** Its first number, as `contactNumber` gives it; empty when it has none. */
  mobile: string
  record: Contact
}

function phoneContactOf(record: Contact): PhoneContact {
  const name = device.platform === 'ios' ? record.name?.formatted : record.displayName
  return { name: name ?? '', mobile: contactNumber(record.phoneNumbers?.[0]?.value), record }
}

/** The named contacts that match, or nothing when the phone does not let them be read. */
export async function findContacts(filter = ''): Promise<PhoneContact[] | undefined> {
  if (!(await checkPermission('PICK_CONTACT'))) return undefined
  const found = await quietly(pluginProxy.contacts?.find(filter))
  return found?.map(phoneContactOf).filter((contact) => contact.name !== '')
}

export async function pickContact(): Promise<PhoneContact | undefined> {
  if (!(await checkPermission('PICK_CONTACT'))) return undefined
  const picked = await quietly(pluginProxy.contacts?.pickContact())
  return picked && phoneContactOf(picked)
}

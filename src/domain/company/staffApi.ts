import {
  diraServices,
  pageOf,
  type RowsPage,
  unlessRefused,
  withoutEmptyFields,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import type { CompanyUser, StaffListRow } from './types'

export const STAFF_STATUS = { basic: 1, subAccount: 2 } as const

export const NEW_USER: CompanyUser = {
  userName: '',
  realName: '',
  cellphone: '',
  status: STAFF_STATUS.subAccount,
  settingT: true,
  contactImg: '',
  registrantFlag: false,
}

/** `records` counts the staff on all pages. */
export async function getStaffPage(
  pageNo: number,
  { storeId, settingT }: { storeId?: number; settingT: boolean },
) {
  const reply = await diraServices.postEncode<RowsPage<Sent<StaffListRow>> & { records?: number }>(
    '/admin/pubuser/pubUserListJSONWithStore.ac',
    withoutEmptyFields({ storeId, status: settingT ? 1 : 0, pageNo }),
  )
  const toRow = (sent: Sent<StaffListRow>) =>
    filled<StaffListRow>({ ...NEW_USER, id: 0, storeName: '' }, sent)
  return { ...pageOf(unlessRefused(reply), toRow), records: reply.records }
}

import {
  diraServices,
  HttpActionConstant,
  pageOf,
  type RowsPage,
  unlessRefused,
  withoutEmptyFields,
} from '@/foundation/core/http'
import { allPages } from '@/foundation/core/http/allPages'
import { filled } from '@/foundation/core/http/sent'
import { markStale } from '@/foundation/platform'
import type { CompanyUser, StaffListRow } from './types'

export const STAFF_STATUS = { basic: 1, subAccount: 2 } as const

export const NAMELESS: CompanyUser = { userName: '', realName: '', cellphone: '' }

export const NEW_USER: CompanyUser = {
  ...NAMELESS,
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
  const reply = await diraServices.postEncode<RowsPage<StaffListRow>>(
    '/admin/pubuser/pubUserListJSONWithStore.ac',
    withoutEmptyFields({ storeId, status: settingT ? 1 : 0, pageNo }),
  )
  return pageOf(unlessRefused(reply), (sent) => ({
    ...filled<StaffListRow>(NAMELESS, sent),
    storeName: sent.storeName === null ? '' : sent.storeName,
  }))
}

/** The enabled members of all stores, to choose from. */
export async function getColleagues() {
  const staff = await allPages((page) => getStaffPage(page, { settingT: true }))
  return staff.flatMap(({ id, realName, storeName }) => (id ? { id, realName, storeName } : []))
}

/** For whoever has changed a member, if only her name: the choosers of staff keep their lists. */
export function markStaffStale(): void {
  // With each go the lists that only add a query.
  diraServices.httpCacheGet.remove(HttpActionConstant.ALLCOMPANYUSER)
  diraServices.httpCacheGet.remove(HttpActionConstant.COMPANYUSERBYCOMSTORE)
  markStale('staff')
}

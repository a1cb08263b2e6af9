import { NEW_USER } from '@/domain/company/staffApi'
import type { CompanyUser } from '@/domain/company/types'
import {
  accepted,
  diraServices,
  type Envelope,
  HttpActionConstant,
  RequestError,
  type SaveTicket,
  withoutEmptyFields,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { markStale } from '@/foundation/platform'

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** A member of staff was added, changed or deleted. */
    staff: undefined
  }
}

/** All that the editor keeps of a member. */
export interface StaffRecord {
  companyUser: CompanyUser
  storeUser: { storeId?: number; storeName?: string }
  storeUserConfig: { viewOtherComStore: boolean; editOtherComStore: boolean }
  viewOtherStorehouse: { auth: boolean }
  roleIds: number[]
  hasPassword: boolean
}

export const toStaffRecord = (sent: Sent<StaffRecord> = {}): StaffRecord => ({
  companyUser: filled(NEW_USER, sent.companyUser),
  storeUser: filled<StaffRecord['storeUser']>({}, sent.storeUser),
  storeUserConfig: {
    viewOtherComStore: !!sent.storeUserConfig?.viewOtherComStore,
    editOtherComStore: !!sent.storeUserConfig?.editOtherComStore,
  },
  viewOtherStorehouse: { auth: !!sent.viewOtherStorehouse?.auth },
  roleIds: sent.roleIds ?? [],
  hasPassword: !!sent.hasPassword,
})

export async function getStaffRecord(userId: number): Promise<StaffRecord> {
  const path = '/admin/pubuser/userEditGet.ac'
  const sent = accepted(
    await diraServices.get<Envelope<Sent<StaffRecord> | null>>(path, { params: { userId } }),
  )
  if (!sent?.companyUser) throw new RequestError('refused', { message: '员工不存在或已被删除' })
  return toStaffRecord({ ...sent, companyUser: { id: userId, ...sent.companyUser } })
}

/** A member's store decides what she is offered. With each list go those that only add a query. */
const LISTS_BY_STORE = [
  HttpActionConstant.STOREHOUSELIST,
  HttpActionConstant.ALLACCOUNT,
  HttpActionConstant.CATEGORYLIST,
  HttpActionConstant.COMPANYUSERBYCOMSTORE,
  HttpActionConstant.ALLCOMPANYUSER,
]

/** Sends a request that may change staff, even when its answer is lost. */
async function change<Payload>(action: string, form: object, ticket?: SaveTicket) {
  try {
    return await diraServices.postEncode<Envelope<Payload>>(
      `/admin/pubuser/${action}`,
      withoutEmptyFields(form),
      { ticket },
    )
  } finally {
    LISTS_BY_STORE.forEach(diraServices.httpCacheGet.remove)
    markStale('staff')
  }
}

/** `password` is in its final form, and only for a member who has none yet. */
export async function saveStaff(
  record: StaffRecord,
  password: string | undefined,
  ticket: SaveTicket,
) {
  const form = {
    companyUser: JSON.stringify(record.companyUser),
    storeId: record.storeUser.storeId,
    ...record.storeUserConfig,
    viewOtherStorehouse: record.viewOtherStorehouse.auth,
    roleIds: record.roleIds,
    password,
  }
  accepted(await change('userSaveOrUpdate.ac', form, ticket), '操作失败')
}

export const deleteStaff = async (id: number) => (await change('userDelete.ac', { id })).statusCode

export const resetPass = (userId: number, newPass: string) =>
  change<{ optimisticLockVersion?: number } | null>('resetPass.ac', { userId, newPass })

const ask = (action: string, form: object) =>
  diraServices.postEncode<Envelope>(`/admin/pubuser/${action}`, form)

const fourDigits = (code: string) => code.trim().padStart(4, '0')

export const sendOldCode = (oldCellphone: string) =>
  ask('getSmsForValidateOldCellphone.ac', { oldCellphone })

export const confirmOldCode = (code: string) =>
  ask('validateOldSmsCode.ac', { oldSmsCode: fourDigits(code) })

export const sendNewCode = (cellphone: string, verifyCode: string) =>
  ask('getSmsForUpdateUserPhone.ac', { cellphone, verifyCode })

/** The new number is the one that the code was sent to. */
export const updateCellPhone = (userId: number, oldCellphone: string, code: string) =>
  change<Sent<CompanyUser> | null>('updateCellPhone.ac', {
    userId,
    oldCellphone,
    smsCode: fourDigits(code),
  })

import { markStaffStale, NAMELESS, NEW_USER } from '@/domain/company/staffApi'
import type { CompanyUser } from '@/domain/company/types'
import {
  accepted,
  diraServices,
  type Envelope,
  type FormFields,
  givenFields,
  HttpActionConstant,
  RequestError,
  type RequestOptions,
  type SaveTicket,
  unlessFailed,
  withoutEmptyFields,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'

/** All that the editor keeps of a member. */
export interface StaffRecord {
  companyUser: CompanyUser
  /** Her store is empty where she has none, and absent while it is not known. */
  storeUser: { storeId?: number | '' }
  storeUserConfig: { viewOtherComStore?: boolean; editOtherComStore?: boolean }
  viewOtherStorehouse: { auth?: boolean }
  /** Absent while they are not known: a save then leaves them as they are. */
  roleIds?: number[]
  hasPassword: boolean
}

export const newStaffRecord = (): StaffRecord => ({
  companyUser: { ...NEW_USER },
  storeUser: { storeId: '' },
  storeUserConfig: { viewOtherComStore: false, editOtherComStore: false },
  viewOtherStorehouse: { auth: false },
  roleIds: [],
  hasPassword: false,
})

export async function getStaffRecord(userId: number, options?: RequestOptions) {
  const path = '/admin/pubuser/userEditGet.ac'
  const sent = accepted(
    await diraServices.get<Envelope<StaffRecord>>(path, { ...options, params: { userId } }),
  )
  if (!sent?.companyUser) throw new RequestError('refused', { message: '员工不存在或已被删除' })
  return {
    companyUser: filled<CompanyUser>({ ...NAMELESS, id: userId }, sent.companyUser),
    storeUser: filled<StaffRecord['storeUser']>(
      { storeId: undefined },
      sent.storeUser && { storeId: sent.storeUser.storeId || '' },
    ),
    storeUserConfig: filled<StaffRecord['storeUserConfig']>({}, sent.storeUserConfig),
    viewOtherStorehouse: { auth: sent.viewOtherStorehouse?.auth ?? undefined },
    roleIds: sent.roleIds ?? undefined,
    // Whoever is asked for a password here gets a new one.
    hasPassword: sent.hasPassword ?? true,
  }
}

/** A member's store also decides what else she is offered. */
const LISTS_BY_STORE = [
  HttpActionConstant.STOREHOUSELIST,
  HttpActionConstant.ALLACCOUNT,
  HttpActionConstant.CATEGORYLIST,
]

/** Sends a request that may change staff, even when its answer is lost. */
async function change<Payload>(action: string, form: object, ticket?: SaveTicket) {
  try {
    return await diraServices.postEncode<Envelope<Payload>>(
      `/admin/pubuser/${action}`,
      givenFields(form),
      { ticket },
    )
  } finally {
    LISTS_BY_STORE.forEach(diraServices.httpCacheGet.remove)
    markStaffStale()
  }
}

/** `password` is in its final form, and only for a member who has none yet. */
export async function saveStaff(
  record: StaffRecord,
  password: string | undefined,
  ticket: SaveTicket,
) {
  // Both are given once, so an empty one says nothing.
  const { userName, cellphone, ...user } = record.companyUser
  const form = {
    companyUser: JSON.stringify({ ...user, ...withoutEmptyFields({ userName, cellphone }) }),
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
  change<{ optimisticLockVersion: number }>('resetPass.ac', { userId, newPass })

const ask = (action: string, form: FormFields) =>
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
  change<CompanyUser>('updateCellPhone.ac', {
    userId,
    oldCellphone,
    smsCode: fourDigits(code),
  })

/** The member, if her number has been changed since: the answer to a change may be lost. */
export async function findChangedNumber(userId: number, oldCellphone: string) {
  const stored = (await unlessFailed(getStaffRecord(userId, { ignoreError: true })))?.companyUser
  return stored?.cellphone && stored.cellphone !== oldCellphone ? stored : undefined
}

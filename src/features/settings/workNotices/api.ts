/*
 * Reads and saves the notice settings of both models, and lists the roles that can be chosen as
 * receivers. The models share one shape, `AnyNotice`: loading fills it up from blank values, and
 * saving cuts it down to the common fields and those of its own model.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { markStale } from '@/foundation/platform'
import type { Choice } from '../parts/useChoices'
import type { AnyNotice, ListedNotice, NoticeModel } from './types'

const PATH = '/admin/inner/notice'

const BLANK: AnyNotice = {
  noticeType: 0,
  noticeSwitch: 0,
  noticeChannelTypes: [],
  noticeRange: null,
  roleOrUserIds: [],
  voiceSwitch: 0,
  clientItemIds: [],
  sellerIds: [],
  registerSources: [],
  dayThreshold: null,
}

export async function getNotices(noticeModel: NoticeModel): Promise<ListedNotice[]> {
  const reply = await diraServices.postEncode<Envelope<ListedNotice[]>>(
    `${PATH}/queryNoticeList.ac`,
    { noticeModel },
  )
  return accepted(reply) ?? []
}

/** One that has never been set is off. */
export async function getNotice(model: NoticeModel, noticeType: number): Promise<AnyNotice> {
  const action = model === 1 ? 'getEmployeeNotice' : 'getClientNotice'
  // The reply's `object` is read without `accepted`, so a reply that brings none ends as the blank
  // notice instead of an error.
  const { object } = await diraServices.postEncode<Envelope<AnyNotice>>(`${PATH}/${action}.ac`, {
    noticeType,
  })
  const notice = filled(BLANK, object)
  // The type asked for overrides the one in the reply. A threshold of 0 becomes null, so that "not
  // set" has one form.
  return Object.assign(notice, { noticeType, dayThreshold: notice.dayThreshold || null })
}

export async function saveNotice(model: NoticeModel, notice: AnyNotice, ticket: SaveTicket) {
  const { voiceSwitch, clientItemIds, sellerIds, registerSources, dayThreshold, ...common } = notice
  const [action, own] =
    model === 1
      ? ['saveEmployeeNotice', { voiceSwitch }]
      : ['saveClientNotice', { clientItemIds, sellerIds, registerSources, dayThreshold }]
  const body = { ...common, ...own }
  accepted(await diraServices.post<Envelope>(`${PATH}/${action}.ac`, body, { ticket }))
  // Comes after the reply was checked, so a failed request marks nothing.
  markStale('workNotices')
}

export async function getAllRoles(): Promise<Choice[]> {
  type Reply = RowsPage<{ roleId: number; roleName: string }>
  const reply = await diraServices.post<Reply>('/admin/pubuser/allRoleListJSON.ac')
  // A role without an id could not be stored as a receiver, so it is left out.
  return (unlessRefused(reply).rows ?? []).flatMap(({ roleId, roleName }) =>
    roleId ? { id: roleId, text: roleName ?? '' } : [],
  )
}

import {
  accepted,
  diraServices,
  type Envelope,
  type RowsPage,
  type SaveTicket,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { markStale } from '@/foundation/platform'
import type { AnyNotice, ListedNotice, NoticeModel, Role } from './types'

const PATH = '/admin/inner/notice'

const BLANK: AnyNotice = {
  ...{ noticeType: 0, noticeSwitch: 0, noticeChannelTypes: [], noticeRange: null },
  ...{ roleOrUserIds: [], voiceSwitch: 0, clientItemIds: [], sellerIds: [], registerSources: [] },
  dayThreshold: null,
}

export async function getNotices(noticeModel: NoticeModel): Promise<ListedNotice[]> {
  const reply = await diraServices.postEncode<Envelope<Sent<ListedNotice>[] | null>>(
    `${PATH}/queryNoticeList.ac`,
    { noticeModel },
  )
  return (accepted(reply) ?? []).map((notice) => filled({ noticeType: 0, noticeSwitch: 0 }, notice))
}

/** One that has never been set is off. */
export async function getNotice(model: NoticeModel, noticeType: number): Promise<AnyNotice> {
  const action = model === 1 ? 'getEmployeeNotice' : 'getClientNotice'
  const { object } = await diraServices.postEncode<Envelope<Sent<AnyNotice> | null>>(
    `${PATH}/${action}.ac`,
    { noticeType },
  )
  const notice = filled(BLANK, object)
  return { ...notice, noticeType, dayThreshold: notice.dayThreshold || null }
}

export async function saveNotice(model: NoticeModel, notice: AnyNotice, ticket: SaveTicket) {
  const { voiceSwitch, clientItemIds, sellerIds, registerSources, dayThreshold, ...common } = notice
  const [action, own] =
    model === 1
      ? ['saveEmployeeNotice', { voiceSwitch }]
      : ['saveClientNotice', { clientItemIds, sellerIds, registerSources, dayThreshold }]
  const body = { ...common, ...own }
  accepted(await diraServices.post<Envelope>(`${PATH}/${action}.ac`, body, { ticket }))
  markStale('workNotices')
}

export async function getAllRoles(): Promise<Role[]> {
  const reply = await diraServices.post<Partial<RowsPage<Sent<Role>>>>(
    '/admin/pubuser/allRoleListJSON.ac',
  )
  return (reply.rows ?? []).map((role) => filled({ roleId: 0, roleName: '' }, role))
}

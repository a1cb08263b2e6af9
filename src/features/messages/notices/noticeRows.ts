/*
 * Turns a stored notice into what a list shows of it: a label, a title, a note and, where wanted,
 * a way to its order. `toEntry` joins the title and the note for one row, while the label is left
 * to the caller. Label and title both go through `listedKind`, so a business type that it does not
 * know gives no label and the general title.
 */
import { DATE_MINUTE, dateFormat } from '@/foundation/core/time/dates'
import { joinFacts } from '@/foundation/core/text/texts'
import { go } from '@/foundation/platform'
import type { NoticeRow } from './types'
import { kindOf, typeOfBusiness } from '../rules/noticeKinds'
import type { Entry } from './lists/entryList'

export const PushState = { planned: 2, sent: 3 } as const

const SALE_RETURN = 'XT'

/** The order that an automatic notice told of. */
function gotoOrdersDetailPage(ordersSn: string) {
  return ordersSn.startsWith(SALE_RETURN)
    ? go('eventmenu.saleReturnDetail', { ordersSn })
    : go('eventmenu.saleDetail', { ordersSn })
}

/** Of a notice that is sent once. The automatic ones have numbers of the cloud's own. */
function listedKind(businessType?: number) {
  const type = typeOfBusiness(businessType)
  // A kind without a label counts as unknown, the same as a number without a type.
  const kind = type && kindOf(type)
  return kind?.label ? kind : undefined
}

export const noticeLabel = ({ businessType }: NoticeRow) => listedKind(businessType)?.label

export const noticeTitle = ({ pushName, ordersSn, businessType }: NoticeRow): string =>
  pushName || ordersSn || (listedKind(businessType)?.title ?? '通知')

export function noticeNote({ pushTime, recipientCount }: NoticeRow): string {
  const time = dateFormat(pushTime, DATE_MINUTE)
  // The clock decides here, not `pushState`; a missing or zero time is never planned.
  const isPlanned = !!pushTime && pushTime > Date.now()
  // Compared with undefined so that a count of 0 is still shown.
  const recipients = recipientCount !== undefined && `${recipientCount} 位粉丝`
  return joinFacts(isPlanned ? `${time} 发送` : time, recipients)
}

export function toEntry(notice: NoticeRow, leadsToOrder: boolean): Entry {
  const { id, ordersSn } = notice
  const open = leadsToOrder && ordersSn ? () => gotoOrdersDetailPage(ordersSn) : undefined
  return { id, title: noticeTitle(notice), note: noticeNote(notice), open }
}

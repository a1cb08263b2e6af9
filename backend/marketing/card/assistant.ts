/*
 * Answers a single request with what a client holds and can still use: card, balance, points,
 * coupons and the time of her last purchase. The contact picture is that of the signed-in user,
 * not of the client. An unknown client is not refused but answered with blanks and zeros.
 */
import type { AssistantInfo } from '@/features/marketing/activityCard/types'
import type { Sent } from '@/foundation/core/http/sent'
import { findClient } from '../../books/clients'
import { lastPurchaseSql } from '../../clients/records/read'
import { type Area, endpoint } from '../../frame/area'
import { ok } from '../../frame/replies'
import { staffById } from '../../session/staff'

/**
 * The closing "AND promotionId" leaves out documents without a promotion. A single NULL in the
 * list would make NOT IN unknown for every coupon not found there, and the count would drop to 0.
 */
const USABLE_COUPONS = `
  SELECT count(*) FROM clientCoupons JOIN coupons ON coupons.id = couponId
  WHERE clientId = :clientId AND validEnd >= :now AND couponId NOT IN (
    SELECT promotionId FROM documents WHERE clientId = :clientId AND state = 2 AND promotionId)`

/** What there is to do for a client after her order. */
export const assistantArea: Area = {
  endpoints: [
    endpoint('/admin/inner/client/getActivityAssistantInfo.ac', ({ db, input, user }) => {
      const client = findClient(db, input.number('clientId'))
      return ok<Sent<AssistantInfo>>({
        isReceiveMemberCard: !!client?.serialCardNumber,
        lastBusinessTime: client
          ? (db.value<number>(`SELECT (${lastPurchaseSql('?')})`, client.id) ?? null)
          : null,
        contactImg: staffById(db, user.id).contactImg,
        clientName: client?.clientName ?? '',
        balance: client?.balance ?? 0,
        score: client?.score ?? 0,
        couponCount:
          db.value<number>(USABLE_COUPONS, { clientId: client?.id, now: Date.now() }) ?? 0,
      })
    }),
  ],
}

/*
 * Looks up, changes and hands out the numbers of member cards, which are stored on the clients
 * themselves. A number is entered by staff, who may move it from one client to another, or is
 * claimed and then counted upwards.
 */
import type { CardHolder } from '@/features/clients/memberCard/types'
import { readClient } from '../../books/clients'
import { type Area, endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok, refuse } from '../../frame/replies'
import { openCardOf } from './memberCard'

const holderOf = (db: Database, serialCardNumber: string) =>
  db.get<CardHolder>(
    `SELECT clientName, id AS nowUseClientId FROM clients
     WHERE serialCardNumber = ? AND serialCardNumber <> ''`,
    serialCardNumber,
  )

function changeNumber(db: Database, clientId: number, number: string, from: number): void {
  if (!/^\d{1,12}$/.test(number)) refuse('卡号最长12个数字')
  const client = readClient(db, clientId)
  const holder = holderOf(db, number)
  if (holder && holder.nowUseClientId !== client.id) {
    // The caller must name the present holder, which shows that the move is intended. If client 5
    // holds the number, it moves only when from is 5; with 0 or an outdated id it is refused.
    if (holder.nowUseClientId !== from) refuse('卡号已被其他客户使用')
    // Taken from the old holder first, so that two clients do not share a number.
    db.update('clients', holder.nowUseClientId, { serialCardNumber: '' })
  }
  db.update('clients', client.id, { serialCardNumber: number })
}

/** The client takes the shop's card. One who has it keeps her number. Gives the number. */
export function claimCard(db: Database, clientId: number): string {
  openCardOf(db)
  const { id, serialCardNumber } = readClient(db, clientId)
  if (serialCardNumber) return serialCardNumber
  // The pattern fits twelve characters starting with 88, and at equal length the greatest text is
  // also the greatest number. Shorter numbers entered by hand do not disturb the count. After
  // 880000000002 comes 880000000003; with none yet, the first is 880000000001.
  const last = db.value<string>(
    "SELECT max(serialCardNumber) FROM clients WHERE serialCardNumber GLOB '88??????????'",
  )
  const number = String(Number(last ?? 880000000000) + 1)
  db.update('clients', id, { serialCardNumber: number })
  return number
}

const PATH = '/admin/inner/client/member/card'

export const cardNumbersArea: Area = {
  endpoints: [
    endpoint(`${PATH}/getClientMemberCard.ac`, 'clientView', ({ db, input }) =>
      ok(holderOf(db, input.text('serialCardNumber'))),
    ),
    endpoint(`${PATH}/changeClientMemberCard.ac`, 'clientEdit', ({ db, input }) => {
      const number = input.text('serialCardNumber')
      changeNumber(
        db,
        input.requiredNumber('clientId'),
        number,
        input.number('nowUseClientId') ?? 0,
      )
      return ok(undefined, '保存成功')
    }),
  ],
}

/*
 * Keeps the buyers who signed up in the micro-shop and links each of them to at most one of the
 * company's clients. The area brings its own table, seeds it from `MEMBERS`, and offers endpoints
 * to read a member and to set, change or remove her link. Setting and changing both go through
 * `link`, which sees to it that no client is held by two members.
 */
import { findClient, readClient } from '../books/clients'
import { CLIENTS, DAY } from '../books/seed/fixed'
import { type Area, type Call, endpoint } from '../frame/area'
import type { Database } from '../frame/database'
import { ok, refuse } from '../frame/replies'
import { memberIdOf, numbersAsSeenBy, toClient } from './records/read'

export interface ShopMember {
  id: number
  nickName: string
  cellphone: string
  /** Her record among the company's clients; null until the shop has linked one. */
  clientId: number | null
  createTime: number
}

/**
 * Takes the client's id as the link and her number as the member's own, so that a seeded member
 * and her client agree.
 */
const memberOf = ({ id: clientId, cellphone }: { id: number; cellphone: string }) => ({
  clientId,
  cellphone,
})

/** Buyers who have signed up in the micro-shop. The clients `plain` and `prepaid` are no members. */
export const MEMBERS = {
  wang: { id: 701, nickName: '秀英小铺', ...memberOf(CLIENTS.member) },
  neighbour: { id: 702, nickName: '好邻居老板', ...memberOf(CLIENTS.debtor) },
  zhou: { id: 703, nickName: '雅琴', ...memberOf(CLIENTS.vip) },
  market: { id: 704, nickName: '福满多采购', ...memberOf(CLIENTS.regular) },
  /** Not linked to a client yet. */
  newcomer: { id: 705, nickName: '南门小陈', cellphone: '13900000705', clientId: null },
}

export const readMember = (db: Database, id: number): ShopMember =>
  db.get<ShopMember>('SELECT * FROM shopMembers WHERE id = ?', id) ?? refuse('会员不存在')

/**
 * Refuses a client who is held by another member: if 702 holds her, 701 can't take her. Linking
 * the same pair again passes and changes nothing. A member who already has another client is
 * simply moved, as the update overwrites her clientId.
 */
function link(db: Database, memberId: number, clientId: number): void {
  const client = readClient(db, clientId)
  const holder = memberIdOf(db, client.id)
  if (holder && holder !== memberId) refuse('该客户已绑定会员,无法绑定')
  db.update('shopMembers', readMember(db, memberId).id, { clientId: client.id })
}

function memberInfo({ db, input, user }: Call) {
  const { id, nickName, cellphone, clientId, createTime } = readMember(
    db,
    input.requiredNumber('memberId'),
  )
  // An unlinked member gives no client here, and then her own number is shown and both client
  // parts of the reply are null.
  const client = findClient(db, clientId ?? undefined)
  // The number of a linked buyer is her client's, and as secret.
  const shown = client ? numbersAsSeenBy(user, client).cellphone : cellphone
  return ok({
    memberVO: { id, nickName, cellphone: shown, createTime },
    wechatMemberVO: null,
    clientVO: client ? toClient(db, user, client) : null,
    memberClientVO: client ? { memberId: id, clientId: client.id } : null,
  })
}

const PATH = '/admin/shop/wechat/memberclient'

/**
 * UNIQUE backs the rule that `link` checks, yet allows many unlinked members, since SQLite treats
 * NULLs as distinct. When a client is deleted, the foreign key is meant to leave the member in
 * place without a link.
 */
export const membersArea: Area = {
  schema: `
    CREATE TABLE shopMembers (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      nickName TEXT NOT NULL,
      cellphone TEXT NOT NULL,
      clientId INTEGER UNIQUE REFERENCES clients ON DELETE SET NULL,
      createTime INTEGER NOT NULL
    );`,
  resets: [{ client: ['shopMembers'] }],
  seed(db) {
    // All members get the same sign-up time, 40 days before seeding. The linked ones refer to
    // clients, so those rows have to exist by then.
    const createTime = Date.now() - 40 * DAY
    for (const member of Object.values(MEMBERS)) {
      db.insert('shopMembers', { ...member, createTime })
    }
  },
  endpoints: [
    endpoint(`${PATH}/getMemberClientInfo.ac`, 'clientView', memberInfo),
    endpoint(`${PATH}/bindMemberClient.ac`, 'clientEdit', ({ db, input }) => {
      // Both ids come inside objects of the request, unlike in the change below, which reads them
      // as plain numbers.
      const member = input.json<{ id: number }>({ id: 'number' }, 'memberVO')
      const { clientId } = input.json<{ clientId: number }>(
        { clientId: 'number' },
        'memberClientVO',
      )
      link(db, Number(member.id), Number(clientId))
      return ok()
    }),
    endpoint(`${PATH}/unbindMemberClient.ac`, 'clientEdit', ({ db, input }) => {
      // Reading the member first refuses an unknown id, where the update alone would find no row
      // to change.
      const { id } = readMember(db, input.requiredNumber('memberId'))
      db.update('shopMembers', id, { clientId: null })
      return ok()
    }),
    endpoint(`${PATH}/changeBindMemberClient.ac`, 'clientEdit', ({ db, input }) => {
      link(db, input.requiredNumber('memberId'), input.requiredNumber('clientId'))
      return ok()
    }),
  ],
}

/*
 * Records who comes to the shop, and lists and counts the visits. Each visit is a row of its own
 * with the member and client copied in at that time; listing joins the client as she is now and
 * groups the rows by day. Numbers pass through numbersAsSeenBy before they leave. The seed records
 * its visits in the same way as real ones.
 */
import type { VisitRecord, VisitReply } from '@/features/shop/settingsTypes'
import { MEMBERS, readMember } from '../clients/members'
import { numbersAsSeenBy } from '../clients/records/read'
import { type Area, type Call, endpoint } from '../frame/area'
import type { Database } from '../frame/database'
import { momentOf, readTime, wallClock } from '../frame/days'
import { ok } from '../frame/replies'

const HOUR = 3_600_000

/** Somebody has come to the micro-shop; without a member, a guest. */
export function recordShopVisit(
  db: Database,
  {
    memberId,
    accessSource = 'common',
    visitTime = Date.now(),
  }: {
    memberId?: number
    accessSource?: 'wxa-deposit' | 'wxa-common' | 'common'
    visitTime?: number
  } = {},
): void {
  // A guest has neither client nor nickname: both come out undefined from the empty object.
  const { clientId, nickName } = memberId ? readMember(db, memberId) : {}
  const name = db.value<string>('SELECT clientName FROM clients WHERE id = ?', clientId)
  const visitor = { memberId, clientId, clientName: name, nickName }
  db.insert('shopVisits', { ...visitor, accessSource, visitTime })
}

const today = () => momentOf(wallClock().startOf('day'))

/**
 * Counts people, not visits: a member counts once however often she came, while each visit of a
 * guest counts by itself. The minus sign keeps a guest's row id from meeting a member's id. Two
 * visits of member 7 and a guest's row 3 give 7 and -3, hence 2. With guests set, rows with a
 * member drop out.
 */
const countVisitors = (
  db: Database,
  begin: number,
  end = Number.MAX_SAFE_INTEGER,
  guests = false,
) =>
  db.value<number>(
    `SELECT count(DISTINCT coalesce(memberId, -id)) FROM shopVisits
     WHERE visitTime >= ? AND visitTime < ? AND (memberId IS NULL OR NOT ?)`,
    ...[begin, end, guests],
  )

/**
 * The row as the query returns it, with the time still a number and the userId that is needed just
 * to decide on the phone number.
 */
type Stored = VisitRecord & { visitTime: number; userId: number | null }

function listVisits({ db, input, user }: Call) {
  const begin = readTime(input, 'createTimeBegin') ?? today()
  const end = readTime(input, 'createTimeEnd') ?? Date.now()
  // The left join keeps guests and visits of deleted clients. The current name goes before the
  // copied one, and isDelete is 1 only where a visit names a client who is no longer there; for a
  // guest it is 0.
  const rows = db.all<Stored>(
    `SELECT shopVisits.clientId, coalesce(clients.clientName, shopVisits.clientName) AS clientName,
       memberId, nickName, coalesce(clients.cellphone, '') AS cellphone, clients.userId, accessSource,
       visitTime,
       shopVisits.clientId IS NOT NULL AND clients.id IS NULL AS isDelete,
       coalesce(clients.viewShopState, 1) AS viewShopState
     FROM shopVisits LEFT JOIN clients ON clients.id = shopVisits.clientId
     WHERE visitTime >= :begin AND visitTime <= :end
       AND (:source = '' OR accessSource = :source)
       AND (:clientId IS NULL OR shopVisits.clientId = :clientId)
     ORDER BY visitTime DESC, shopVisits.id DESC`,
    { begin, end, source: input.text('accessSource'), clientId: input.number('clientId') },
  )
  // Such keys keep the order in which they are added, so the days run from the newest to the
  // oldest, like the rows.
  const timeSlsMap: Record<string, VisitRecord[]> = {}
  // Taking userId out of the row here keeps it from being sent along with the rest.
  for (const { userId, cellphone, visitTime, ...row } of rows) {
    const time = wallClock(visitTime)
    const numbers = numbersAsSeenBy(user, { userId, phone: '', cellphone: cellphone ?? '' })
    ;(timeSlsMap[time.format('YYYY-MM-DD')] ??= []).push({
      ...row,
      cellphone: numbers.cellphone,
      visitTime: time.format('YYYY-MM-DD HH:mm:ss'),
    })
  }
  return ok<VisitReply>({
    timeSlsMap,
    allNumber: countVisitors(db, 0),
    queryAllNumber: countVisitors(db, begin, end),
    todayNumber: countVisitors(db, today()),
    todayTouristNumber: countVisitors(db, today(), undefined, true),
  })
}

/**
 * memberId turns NULL when the member is deleted. clientId has no reference and stays as it was,
 * which is how listVisits can tell that the client is gone.
 */
export const visitorsArea: Area = {
  // A client's name outlives her here.
  schema: `
    CREATE TABLE shopVisits (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      memberId INTEGER REFERENCES shopMembers ON DELETE SET NULL,
      clientId INTEGER,
      clientName TEXT,
      nickName TEXT,
      accessSource TEXT NOT NULL,
      visitTime INTEGER NOT NULL
    );
    CREATE INDEX shopVisitsByTime ON shopVisits (visitTime);`,
  resets: [{ client: ['shopVisits'] }],
  // Needs the members to be there already, since recordShopVisit reads them and the rows refer to
  // them.
  seed(db) {
    const { wang, neighbour, market, newcomer } = MEMBERS
    const visits = [
      { member: wang, hoursAgo: 0.1, accessSource: 'wxa-common' },
      { member: wang, hoursAgo: 0.3, accessSource: 'wxa-common' },
      { member: undefined, hoursAgo: 0.2, accessSource: 'common' },
      { member: neighbour, hoursAgo: 26, accessSource: 'common' },
      { member: market, hoursAgo: 27, accessSource: 'wxa-common' },
      { member: newcomer, hoursAgo: 50, accessSource: 'common' },
      { member: undefined, hoursAgo: 51, accessSource: 'common' },
    ] as const
    for (const { member, hoursAgo, accessSource } of visits) {
      // Early in the day, the latest visits are still today's.
      const earliest = hoursAgo < 1 ? today() : 0
      // At three minutes past midnight, 0.1 hours ago is 23:57 of the day before, so midnight is
      // taken instead. For 26 hours the lower limit is 0 and changes nothing.
      const visitTime = Math.max(earliest, Date.now() - hoursAgo * HOUR)
      recordShopVisit(db, { memberId: member?.id, accessSource, visitTime })
    }
  },
  endpoints: [
    endpoint('/ths/zsm/log/member/getCurrentVisitMemberMallLog.ac', ({ db, input }) => ({
      resultCode: 1,
      resultObject: {
        totalCount: countVisitors(db, readTime(input, 'createTimeBegin') ?? today()),
      },
    })),
    endpoint('/admin/shop/wechat/memberlog/memberMallLogListJSON.ac', 'clientView', listVisits),
  ],
}

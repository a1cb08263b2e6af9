/*
 * Keeps the shop's one member card and sends it together with the discount levels and the shop's
 * phone number. Pictures are stored as paths where they are the server's own and get the current
 * address back on the way out, so saving and sending mirror each other. Each save replaces the row
 * and raises its version, which lets an edit based on an older state be refused. Other code asks
 * here for the open card before it hands anything out.
 */
import type { MemberCard, MemberLevel } from '@/features/clients/memberCard/types'
import { SVG } from '../../files/raster'
import { type Area, type Call, endpoint, openEndpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { checkLockVersion, ok, refuse } from '../../frame/replies'
import type { Shape } from '../../frame/shapes'
import { companyOf } from '../../session/company'

/**
 * The database holds null where the sent card simply lacks the field; cardAsSent translates
 * between them.
 */
type StoredCard = Omit<MemberCard, 'wxMemberCardId'> & { wxMemberCardId: string | null }

export const findCard = (db: Database) => db.get<StoredCard>('SELECT * FROM memberCard')

/** Refused until the shop has opened its card. */
export function openCardOf(db: Database): StoredCard {
  const card = findCard(db)
  // A missing card and one with another status are refused alike.
  return card?.status === 1 ? card : refuse('会员卡未开启')
}

/** This server answers on another port at every start, so of its own pictures only the path is kept. */
const pathIn = (origin: string, address: string) =>
  address.replace(origin, '').replace(`//${new URL(origin).host}`, '')

const addressIn = (base: string, stored: string) =>
  stored.startsWith('/') && !stored.startsWith('//') ? base + stored : stored

/**
 * The two pictures go out in different forms: the face with its protocol, the logo starting with
 * "//". pathIn strips both forms again when the card comes back.
 */
function cardAsSent(db: Database, origin: string): Partial<MemberCard> | undefined {
  const card = findCard(db)
  return (
    card && {
      ...card,
      cardPic: addressIn(origin, card.cardPic),
      shopLog: addressIn(`//${new URL(origin).host}`, card.shopLog),
      wxMemberCardId: card.wxMemberCardId ?? undefined,
    }
  )
}

/** The discounts that clients reach by their points. A level is called by the category it leads to. */
const levelsOf = (db: Database) =>
  db.all<MemberLevel>(
    `SELECT coalesce(reached.name, (SELECT group_concat(name, '、') FROM clientItems
       WHERE pointRuleId = levels.pointRuleId)) AS memberName, minPoint, discount
     FROM clientItemPoints AS levels JOIN pointRules ON pointRules.id = levels.pointRuleId
     LEFT JOIN clientItems AS reached ON reached.id = levels.clientItem
     WHERE discountState = 1 ORDER BY levels.pointRuleId, minPoint`,
  )

const SHAPE: Shape<MemberCard> = {
  cardPic: 'text',
  shopLog: 'text',
  shopName: 'text',
  cardName: 'text',
  useTip: 'text',
  status: 'number',
  optimisticLockVersion: 'number',
}

function saveCard({ db, input, origin }: Call) {
  const sent = input.json<MemberCard>(SHAPE)
  const stored = findCard(db)
  // The first save has nothing to compare with. Later a version left out counts as 0, which no
  // saved card has, as saving starts at 1.
  if (stored) checkLockVersion(stored.optimisticLockVersion, sent.optimisticLockVersion ?? 0)
  const { shopName, cardName, useTip, cardPic, shopLog } = sent
  // Has to stand before the DELETE, so that an incomplete card leaves the stored one untouched.
  if (!shopName || !cardName || !useTip || !cardPic || !shopLog) refuse('请完善会员卡信息')
  db.run('DELETE FROM memberCard')
  // The order of the fields decides: defaults first, then the stored row, then what was sent. So
  // the WeChat fields survive a save, while the texts and pictures are replaced. A stored version
  // 3 becomes 4.
  db.insert('memberCard', {
    wxMemberCardId: null,
    wxMemberCardStatus: 0,
    ...stored,
    shopName,
    cardName,
    useTip,
    status: Number(sent.status) === 1,
    cardPic: pathIn(origin, cardPic),
    shopLog: pathIn(origin, shopLog),
    optimisticLockVersion: (stored?.optimisticLockVersion ?? 0) + 1,
  })
  return ok(undefined, '保存成功')
}

const FACES = [
  ['#0f5c5e', '#33a6a7'],
  ['#5a3d12', '#d9b36a'],
  ['#23305f', '#6f86d6'],
  ['#7a1f2b', '#e0798a'],
] as const

/**
 * Positions count from 0 but the file names from 1, so facePath(0) ends in "1.png". The endpoints
 * and the seeded card both use this, which keeps them on the same paths.
 */
const facePath = (position: number) => `/cdn/res/business/brd/memberCard/${position + 1}.png`

const face = ([dark, light]: (typeof FACES)[number]) => `
  <svg xmlns="http://www.w3.org/2000/svg" width="690" height="400" viewBox="0 0 690 400">
    <linearGradient id="ground" x2="1" y2="1"><stop stop-color="${dark}"/><stop offset="1" stop-color="${light}"/></linearGradient>
    <rect width="690" height="400" fill="url(#ground)"/>
    <g fill="#fff" opacity=".08"><circle cx="610" cy="60" r="170"/><circle cx="520" cy="380" r="120"/></g>
  </svg>`

/** The ready-made faces are the maker's pictures. */
const faceEndpoints = FACES.map((colours, position) =>
  openEndpoint(
    facePath(position),
    () => new Response(face(colours).trim(), { headers: { 'Content-Type': SVG } }),
  ),
)

export const memberCardArea: Area = {
  // At most one row.
  schema: `
    CREATE TABLE memberCard (
      shopName TEXT NOT NULL,
      cardName TEXT NOT NULL,
      useTip TEXT NOT NULL,
      status INTEGER NOT NULL,
      cardPic TEXT NOT NULL,
      shopLog TEXT NOT NULL,
      wxMemberCardId TEXT,
      wxMemberCardStatus INTEGER NOT NULL DEFAULT 0,
      optimisticLockVersion INTEGER NOT NULL
    );`,
  seed(db, { shop }) {
    // The owner of the first shop opens hers herself.
    if (shop === 'web') return
    // Both pictures are given as bare paths, the form that saveCard stores too, and cardAsSent
    // completes them. With version 1, the first edit has to send 1.
    db.insert('memberCard', {
      shopName: companyOf(db).comName,
      cardName: '会员卡',
      useTip: '结账时请出示会员卡',
      status: 1,
      cardPic: facePath(0),
      optimisticLockVersion: 1,
      shopLog: '/cdn/img/tavrel/app/common/default_logo.png',
    })
  },
  endpoints: [
    ...faceEndpoints,
    endpoint('/admin/inner/member/card/getMemberCardInfo.ac', ({ db, origin }) =>
      ok({
        memberCardVOReturn: cardAsSent(db, origin),
        clientItemPointVO: levelsOf(db),
        phone: companyOf(db).phone,
      }),
    ),
    endpoint('/admin/inner/member/card/saveMemberCardInfo.ac', 'marketingManagementEdit', saveCard),
  ],
}

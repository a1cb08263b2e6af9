/*
 * Keeps one business card for each staff user and makes a mini program code that opens it. The
 * card's texts are stored as one JSON value and its pictures as rows of their own; `readCard` puts
 * the two together again. `saveCard` writes the caller's own card and answers with what was
 * stored. The code's route is mounted on the app itself and looks through the shops for the card,
 * since its address carries a company id.
 */
import type { CardPicture, UserCard, UserInfo } from '@/features/clients/card/types'
import { type Area, type Call, endpoint, shopsIn } from '../frame/area'
import type { Database } from '../frame/database'
import { ok, refuse } from '../frame/replies'
import type { Shape } from '../frame/shapes'
import { miniProgramCode } from '../session/miniProgram'
import { staffById } from '../session/staff'

const MAX_PICTURES = 3

/**
 * The unique `userId` is what limits a user to one card. With foreign keys enforced, deleting the
 * staff row removes the card, and that removes its pictures.
 */
const schema = `
  CREATE TABLE userCards (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    userId INTEGER NOT NULL UNIQUE REFERENCES staff ON DELETE CASCADE,
    json TEXT NOT NULL
  );
  CREATE TABLE userCardPictures (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    cardId INTEGER NOT NULL REFERENCES userCards ON DELETE CASCADE,
    imgUrl TEXT NOT NULL
  );`

const CARD_SHAPE: Shape<UserCard> = {
  id: 'number',
  userId: 'number',
  companyName: 'text',
  companyLogo: 'text',
  userName: 'text',
  cellphone: 'text',
  telephone: 'text',
  communicateNo: 'text',
  provinceId: 'value',
  cityId: 'value',
  countyId: 'value',
  address: 'text',
  profile: 'text',
  subsidiaryList: [{ id: 'number', imgUrl: 'text' }],
}

const cidOf = (db: Database) => db.value<number>('SELECT id FROM company')

function readCard(db: Database, userId: number): UserCard | null {
  const row = db.get<{ id: number; json: string }>(
    'SELECT id, json FROM userCards WHERE userId = ?',
    userId,
  )
  if (!row) return null
  const subsidiaryList = db.all<CardPicture>(
    'SELECT id, imgUrl FROM userCardPictures WHERE cardId = ? ORDER BY id',
    row.id,
  )
  // The ids come after the stored JSON, so the columns win over anything of the same name in it.
  return { ...JSON.parse(row.json), id: row.id, cid: cidOf(db), userId, subsidiaryList }
}

/** A user has one card. Its new pictures are added; one that is left out stays until it is deleted. */
function saveCard({ db, input, user, origin }: Call) {
  // Ids and pictures are split off so that the JSON holds only the card's own fields. The `id` and
  // `cid` that were sent are not used: the card is found by its user.
  const { id, cid, userId, subsidiaryList, ...card } = input.jsonWith<UserCard>(
    CARD_SHAPE,
    'companyName',
    'userName',
    'cellphone',
  )
  if (userId !== user.id) refuse('只能修改自己的名片')
  const pictures = subsidiaryList ?? []
  if (pictures.length > MAX_PICTURES) refuse(`最多上传${MAX_PICTURES}张图片`)
  // The stand-in answers on another port at its next start.
  const json = JSON.stringify({ ...card, companyLogo: card.companyLogo?.replace(origin, '') })
  // A first save inserts the row, and the update below then writes the same text again. Later
  // saves find the id and only update.
  const cardId = readCard(db, userId)?.id ?? db.insert('userCards', { userId, json })
  db.update('userCards', cardId, { json })
  for (const { id: storedId, imgUrl } of pictures) {
    // A picture that has an id is stored already and is left as it is.
    if (!storedId) db.insert('userCardPictures', { cardId, imgUrl: imgUrl || refuse('缺少图片') })
  }
  return ok(readCard(db, userId))
}

function readUserInfo({ db, user }: Call) {
  // Name and number are read from the staff record by the caller's id, so the request cannot ask
  // for someone else's.
  const { id, name, cellphone } = staffById(db, user.id)
  const companyVO = db.get<UserInfo['companyVO']>(
    'SELECT comName, logo, address, phone FROM company',
  )
  return ok({ userVO: { id, realName: name, cellphone }, companyVO })
}

/** The business cards that the staff hand to clients. */
export const cardsArea: Area = {
  schema,
  endpoints: [
    endpoint('/admin/pubuser/getUserInfo.ac', readUserInfo),
    endpoint('/bms/zel/userCard/getUserCardDetail.ac', ({ db, input }) =>
      ok(readCard(db, input.requiredNumber('userId'))),
    ),
    endpoint('/bms/zel/userCard/saveOrUpdate.ac', saveCard),
    endpoint('/bms/zel/userCard/deleteSubsidiary.ac', ({ db, input, user }) => {
      // The subquery limits this to the caller's own card. Another user's picture matches nothing,
      // and the answer is still ok.
      db.run(
        'DELETE FROM userCardPictures WHERE id = ? AND cardId IN (SELECT id FROM userCards WHERE userId = ?)',
        input.requiredNumber('id'),
        user.id,
      )
      return ok()
    }),
  ],
  mount(app, shops) {
    app.post('/cvo/zsm/userCard/:cid/:kind/createWxaQrcodeBase64.ac', async ({ req }) => {
      // A missing `cardId` becomes NaN here, and the `|| 0` below makes it 0, an id that
      // AUTOINCREMENT does not hand out, so the request ends in the refusal.
      const [cid, cardId] = [req.param('cid'), req.query('cardId')].map(Number)
      // Card ids are counted in each shop's database separately, so the same id can exist in
      // several. The company id picks the databases first, and the first one that has the card
      // gives its owner.
      const salerId = shopsIn(shops)
        .filter(({ db }) => cidOf(db) === cid)
        .map(({ db }) => db.value<number>('SELECT userId FROM userCards WHERE id = ?', cardId || 0))
        .find(Boolean)
      if (!salerId) refuse('名片不存在')
      const path = `pages/businessCard/index/index?cid=${cid}&cardId=${cardId}&salerId=${salerId}`
      return Response.json(
        ok({ base64: await miniProgramCode(path, req.param('kind') === 'deposit') }),
      )
    })
  },
}

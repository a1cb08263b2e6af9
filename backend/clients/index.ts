/*
 * Assembles everything the backend does for clients into one area. The endpoints for records,
 * albums, search, batches, visits, tags and points come as plain lists and share the tables and
 * settings of `recordsArea`. Members, referrers, fans, routes, the ledger and cards are areas of
 * their own, and `joinAreas` merges them with it into `clientsArea`.
 */
import { findClient } from '../books/clients'
import { type Area, endpoint, joinAreas } from '../frame/area'
import { albumEndpoints } from './album'
import { batchEndpoints } from './batches'
import { cardsArea } from './cards'
import { fansArea } from './fans'
import { ledgerArea } from './ledger'
import { membersArea } from './members'
import { pointGoodsEndpoints } from './points/pointGoods'
import { pointRuleEndpoints } from './points/pointRules'
import { recordEndpoints } from './records/index'
import { referrersArea } from './referrers'
import { routesArea } from './routes'
import { searchEndpoints } from './records/search'
import { seedClients } from './seed'
import { tagEndpoints } from './tags'
import { visitEndpoints } from './visits'

/**
 * A client who isn't found reads as zero balance and zero score, not as a refusal. The object goes
 * back bare, without the `ok` envelope.
 */
const balanceEndpoint = endpoint(
  '/admin/inner/finance/banlance/banlanceClientGet.ac',
  ({ db, input }) => {
    const client = findClient(db, input.number('clientId'))
    return { banlance: client?.balance ?? 0, score: client?.score ?? 0 }
  },
)

/**
 * Rows that belong to a client go with the client by cascade, and a visit takes its picture links
 * along. `clientVisits.userId` has no cascade, so visits are not removed along with a member of
 * staff. The paired keys keep a client from having the same tag or the same album picture twice.
 * `clients`, `pictures`, `staff` and `documents` are referred to here but created elsewhere.
 */
const schema = `
  CREATE TABLE clientTags (id INTEGER PRIMARY KEY AUTOINCREMENT, name TEXT NOT NULL UNIQUE);
  CREATE TABLE clientTagRelations (
    clientId INTEGER NOT NULL REFERENCES clients ON DELETE CASCADE,
    tagId INTEGER NOT NULL REFERENCES clientTags ON DELETE CASCADE,
    PRIMARY KEY (clientId, tagId)
  );
  CREATE TABLE clientAlbum (
    clientAlbumId INTEGER PRIMARY KEY AUTOINCREMENT,
    clientId INTEGER NOT NULL REFERENCES clients ON DELETE CASCADE,
    imgId INTEGER NOT NULL REFERENCES pictures ON DELETE CASCADE,
    UNIQUE (clientId, imgId)
  );
  CREATE TABLE smsTargets (
    clientId INTEGER PRIMARY KEY REFERENCES clients ON DELETE CASCADE,
    smCall TEXT NOT NULL,
    birthday INTEGER
  );
  CREATE TABLE clientVisits (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    clientId INTEGER NOT NULL REFERENCES clients ON DELETE CASCADE,
    userId INTEGER NOT NULL REFERENCES staff,
    visitTime INTEGER NOT NULL,
    visitType INTEGER NOT NULL,
    content TEXT NOT NULL,
    longitude REAL,
    latitude REAL,
    address TEXT
  );
  CREATE TABLE clientVisitPictures (
    visitId INTEGER NOT NULL REFERENCES clientVisits ON DELETE CASCADE,
    imgId INTEGER NOT NULL REFERENCES pictures ON DELETE CASCADE
  );
  -- Of the sales that were booked under an earlier rule. Without a day a sale never falls due.
  CREATE TABLE settlementDates (documentId INTEGER PRIMARY KEY REFERENCES documents ON DELETE CASCADE, day TEXT);
  -- At most one row.
  CREATE TABLE generalCreditPeriod (json TEXT NOT NULL);
`

/** The clients' records, tags, visits and points rules. What they owe follows from the books. */
const recordsArea: Area = {
  schema,
  settings: { creditPeriodEnabled: 1 },
  resets: [{ client: ['clientTags'] }],
  seed: seedClients,
  endpoints: [
    ...recordEndpoints,
    balanceEndpoint,
    ...albumEndpoints,
    ...searchEndpoints,
    ...batchEndpoints,
    ...visitEndpoints,
    ...tagEndpoints,
    ...pointRuleEndpoints,
    ...pointGoodsEndpoints,
  ],
}

export const clientsArea = joinAreas(
  recordsArea,
  membersArea,
  referrersArea,
  fansArea,
  routesArea,
  ledgerArea,
  cardsArea,
)

import type { Area } from '../frame/area'
import { pointGoodsEndpoints } from './pointGoods'
import { pointRuleEndpoints } from './pointRules'
import { recordEndpoints } from './records'
import { searchEndpoints } from './search'
import { seedClients } from './seed'
import { tagEndpoints } from './tags'

const schema = `
  CREATE TABLE clientTags (id INTEGER PRIMARY KEY AUTOINCREMENT, name TEXT NOT NULL UNIQUE);
  CREATE TABLE clientTagRelations (
    clientId INTEGER NOT NULL REFERENCES clients ON DELETE CASCADE,
    tagId INTEGER NOT NULL REFERENCES clientTags ON DELETE CASCADE,
    PRIMARY KEY (clientId, tagId)
  );
  CREATE TABLE smsTargets (
    clientId INTEGER PRIMARY KEY REFERENCES clients ON DELETE CASCADE,
    smCall TEXT NOT NULL,
    birthday INTEGER
  );
  -- At most one row.
  CREATE TABLE generalCreditPeriod (json TEXT NOT NULL);
`

/** The clients' records, tags and points rules. What they owe follows from the books. */
export const clientsArea: Area = {
  schema,
  settings: { creditPeriodEnabled: 1 },
  seed: seedClients,
  endpoints: [
    ...recordEndpoints,
    ...searchEndpoints,
    ...tagEndpoints,
    ...pointRuleEndpoints,
    ...pointGoodsEndpoints,
  ],
}

/*
 * Assembles the session part of the backend as a single area. The staff area declares the tables
 * for the company, its staff, roles and sessions, and joins them to the sign-in, company, user
 * configuration and document endpoints. The other areas lean on those tables: the maker's record
 * of read items refers to staff, and the official account's seed reads the company. The staff area
 * therefore comes first in the join.
 */
import { joinAreas, openEndpoint, type Area } from '../frame/area'
import { ok } from '../frame/replies'
import { chatArea } from './chat'
import { companyEndpoints } from './company'
import { customFieldsArea } from './customFields'
import { documentEndpoints } from './documents'
import { entryArea } from './entry'
import { makerArea } from './maker'
import { miniProgramArea } from './miniProgram'
import { officialAccountArea } from './officialAccount'
import { pushArea } from './push'
import { rolesSchema } from './rights'
import { furnishCompany, seedStaff } from './seed'
import { signInEndpoints } from './signIn'
import { staffSchema } from './staff'
import { userConfigEndpoints, userConfigSchema } from './userConfig'

/**
 * The token alone is unique in the session table, so a staff member can hold several sessions at
 * once, and the cascade ties them to the staff row.
 */
const staffArea: Area = {
  schema: `
    CREATE TABLE company (
      id INTEGER PRIMARY KEY,
      comName TEXT NOT NULL,
      phone TEXT NOT NULL DEFAULT '',
      address TEXT NOT NULL DEFAULT '',
      logo TEXT NOT NULL DEFAULT '',
      optimisticLockVersion INTEGER NOT NULL DEFAULT 0,
      createTime INTEGER NOT NULL
    );
    CREATE TABLE waitingConfig (configKey TEXT PRIMARY KEY, json TEXT NOT NULL);
    ${staffSchema}
    ${rolesSchema}
    CREATE TABLE session (token TEXT PRIMARY KEY, userId INTEGER NOT NULL REFERENCES staff ON DELETE CASCADE);
    ${userConfigSchema}
  `,
  settings: { pricePrecision: 2, quantityPrecision: 2, currencySymbol: '¥', barpayAppOpen: 1 },
  furnish: furnishCompany,
  seed: seedStaff,
  endpoints: [
    ...signInEndpoints,
    ...companyEndpoints,
    ...userConfigEndpoints,
    ...documentEndpoints,
    // No phone has a key of its own, so each takes the hot updates of its build.
    openEndpoint('/push/config/zel/getAppPatchVersion.ac', () => ok({})),
  ],
}

/**
 * A new area joins here, after the tables that it refers to.
 */
export const sessionArea = joinAreas(
  staffArea,
  entryArea,
  customFieldsArea,
  pushArea,
  chatArea,
  makerArea,
  miniProgramArea,
  officialAccountArea,
)

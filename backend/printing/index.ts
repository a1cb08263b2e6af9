/*
 * Assembles the printing area from the document area, the cloud jobs and the labels. The caller's
 * prints are extended with the package label prints once, and that one list then feeds the
 * configuration, the furnishing of templates and the building of commands, so the three agree on
 * which order types exist.
 */
import { type Area, endpoint, joinAreas } from '../frame/area'
import { IN_LIST } from '../frame/database'
import { ok } from '../frame/replies'
import { cloudJobArea } from './cloudJobs'
import { cloudEndpoints } from './cloudPrinters'
import { buildCommands } from './commands'
import { configurationEndpoints } from './configuration'
import { labelArea } from './labels'
import { packageLabelPrints } from './labels/packageLabels'
import { linkEndpoints, mountLinks } from './links'
import type { Print } from './prints'
import { remotePrintEndpoint } from './remotePrint'
import { furnishTemplates, settingEndpoints } from './settings'

const documentEndpoints = (prints: Print[]) => [
  endpoint('/cloudprint/order/zel/v2/getPrinterCommand.ac', (call) =>
    ok(buildCommands(prints, call)),
  ),
  endpoint('/admin/inner/print/queryPrintCount.ac', ({ db, input }) => {
    // A number without a row in documents is absent from the reply, so the result can be shorter
    // than the list sent.
    const sql = `SELECT ordersSn AS orderSn, printCounts FROM documents WHERE ordersSn ${IN_LIST}`
    return ok(db.all(sql, JSON.stringify(input.jsonList<string>('text'))))
  }),
]

/**
 * The keys carry rules that the queries rely on: an order type has at most one template, and a
 * status is unique per user, printer and order type, which lets a REPLACE overwrite it. Rows that
 * belong to a member of staff cascade with that person, and statuses cascade with their printer
 * too.
 */
const schema = `
  -- The template is kept as JSON text, so that a save can leave the fields it does not know.
  CREATE TABLE printTemplates (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    orderType INTEGER NOT NULL UNIQUE,
    optimisticLockVersion INTEGER NOT NULL DEFAULT 0,
    fields TEXT NOT NULL
  );
  CREATE TABLE userQrcodes (userId INTEGER PRIMARY KEY REFERENCES staff ON DELETE CASCADE, qrcodeShops TEXT NOT NULL);
  CREATE TABLE printerNotes (
    userId INTEGER NOT NULL REFERENCES staff ON DELETE CASCADE,
    bluetoothId TEXT NOT NULL,
    remark TEXT,
    lastConnectTime INTEGER,
    lastPairTime INTEGER,
    PRIMARY KEY (userId, bluetoothId)
  );
  CREATE TABLE shortLinks (id INTEGER PRIMARY KEY AUTOINCREMENT, longUrl TEXT NOT NULL);

  CREATE TABLE cloudPrinters (deviceId TEXT PRIMARY KEY, checkCode TEXT NOT NULL, name TEXT NOT NULL);
  CREATE TABLE cloudPrinterStatuses (
    userId INTEGER NOT NULL REFERENCES staff ON DELETE CASCADE,
    deviceId TEXT NOT NULL REFERENCES cloudPrinters ON DELETE CASCADE,
    orderType INTEGER NOT NULL,
    status INTEGER NOT NULL,
    PRIMARY KEY (userId, deviceId, orderType)
  );
`

/**
 * Of the tables in this schema only shortLinks is named for the businessRecord reset.
 */
const documentArea = (prints: Print[]): Area => ({
  schema,
  resets: [{ businessRecord: ['shortLinks'] }],
  furnish: (db) => furnishTemplates(db, prints),
  endpoints: [
    ...configurationEndpoints(prints),
    ...settingEndpoints,
    ...documentEndpoints(prints),
    ...cloudEndpoints(prints),
    ...linkEndpoints,
    remotePrintEndpoint,
  ],
  mount: mountLinks,
})

/**
 * The package label prints come last. As buildCommands takes the first match, a print passed in
 * with the same order type would win over them.
 */
export const printArea = (prints: Print[]) =>
  joinAreas(documentArea([...prints, ...packageLabelPrints]), cloudJobArea, labelArea)

/*
 * Defines the tables of the SMS service and the triggers that notice events in the shop. Whoever
 * books an order, revokes a sale or adds a client need not know of the service: the triggers put a
 * row into smartSmsEvents, to be worked off later. The category ids in OCCASIONS link those events
 * to the settings in smsCategories. The triggers watch documents and clients, so both tables must
 * exist for them to work.
 */
import { STATE } from '../../books/types'

/** The occasions on which the shop's own records make the service write to a client. */
export const OCCASIONS = { sale: 18, saleReturn: 19, saleRevoked: 20, newClient: 31 } as const

/**
 * Takes an SQL expression, not a value, and is meant for the body of a trigger, where new is the
 * changed document. unixepoch gives seconds with a fraction here, and times 1000 they are
 * milliseconds like those of Date.now().
 */
const orderEvent = (occasion: string) =>
  `INSERT INTO smartSmsEvents (categoryId, clientId, ordersSn, createTime)
   VALUES (${occasion}, new.clientId, new.ordersSn, unixepoch('subsec') * 1000)`

/**
 * Takes whatever is not a sale for a return, which holds because both triggers that use it admit
 * just these two kinds.
 */
const BOOKED_OCCASION = `iif(new.kind = 'sale', ${OCCASIONS.sale}, ${OCCASIONS.saleReturn})`

/**
 * An order is noticed when it is inserted as booked or when a draft becomes booked, so saving a
 * draft queues nothing, and booking it later queues one event. Revoking counts for a booked sale,
 * not for a return or a draft. An order without a client is passed over, because the WHEN
 * condition ends in new.clientId and NULL or 0 is not true. Deleting a client takes its waiting
 * events along, while its sent messages stay with clientId set to NULL.
 */
export const smsSchema = `
  -- At most one row.
  CREATE TABLE smsAccount (
    signName TEXT NOT NULL,
    alertRemainTimes INTEGER NOT NULL DEFAULT 0,
    emergencyMobile TEXT NOT NULL DEFAULT '',
    remainTimes INTEGER NOT NULL DEFAULT 0
  );
  -- The content stands without signature and ending. No category: it is sent by hand.
  CREATE TABLE smsTemplates (
    templateId INTEGER PRIMARY KEY AUTOINCREMENT,
    categoryId INTEGER,
    moduleId INTEGER,
    isSystem INTEGER NOT NULL DEFAULT 0,
    name TEXT NOT NULL,
    content TEXT NOT NULL
  );
  CREATE TABLE smsCategories (
    categoryId INTEGER PRIMARY KEY,
    moduleId INTEGER NOT NULL,
    isOpen INTEGER NOT NULL DEFAULT 0,
    sendCondition TEXT NOT NULL DEFAULT '',
    templateId INTEGER REFERENCES smsTemplates ON DELETE SET NULL
  );
  -- The messages of the older service, one of each type.
  CREATE TABLE smsConfigs (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    category TEXT NOT NULL,
    type TEXT NOT NULL,
    name TEXT NOT NULL,
    state INTEGER NOT NULL DEFAULT 0,
    templateContent TEXT NOT NULL
  );
  CREATE TABLE smsInvitation (isInvited INTEGER NOT NULL);

  CREATE TABLE smsBatches (
    batchId INTEGER PRIMARY KEY AUTOINCREMENT,
    createTime INTEGER NOT NULL,
    templateName TEXT NOT NULL,
    templateContent TEXT NOT NULL,
    categoryId INTEGER,
    moduleId INTEGER
  );
  CREATE TABLE smsBills (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    batchId INTEGER NOT NULL REFERENCES smsBatches ON DELETE CASCADE,
    clientId INTEGER REFERENCES clients ON DELETE SET NULL,
    targetName TEXT NOT NULL,
    targetCellphone TEXT NOT NULL,
    content TEXT NOT NULL,
    state INTEGER NOT NULL,
    failReason TEXT NOT NULL DEFAULT '',
    smsCount INTEGER NOT NULL
  );
  CREATE INDEX smsBillsOfBatch ON smsBills (batchId);
  CREATE TABLE smsPlans (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    createTime INTEGER NOT NULL,
    scheduleTime INTEGER NOT NULL,
    templateName TEXT NOT NULL,
    content TEXT NOT NULL,
    categoryId INTEGER NOT NULL,
    moduleId INTEGER NOT NULL,
    recipients TEXT NOT NULL
  );

  -- What has happened in the shop since the service last looked.
  CREATE TABLE smartSmsEvents (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    categoryId INTEGER NOT NULL,
    clientId INTEGER NOT NULL REFERENCES clients ON DELETE CASCADE,
    ordersSn TEXT,
    createTime INTEGER NOT NULL
  );
  CREATE TRIGGER smsForBookedOrder AFTER INSERT ON documents
  WHEN new.state = ${STATE.booked} AND new.kind IN ('sale', 'saleReturn') AND new.clientId
  BEGIN ${orderEvent(BOOKED_OCCASION)}; END;
  CREATE TRIGGER smsForBookedDraft AFTER UPDATE OF state ON documents
  WHEN new.state = ${STATE.booked} AND old.state = ${STATE.draft}
    AND new.kind IN ('sale', 'saleReturn') AND new.clientId
  BEGIN ${orderEvent(BOOKED_OCCASION)}; END;
  CREATE TRIGGER smsForRevokedSale AFTER UPDATE OF state ON documents
  WHEN new.state = ${STATE.revoked} AND old.state = ${STATE.booked} AND new.kind = 'sale' AND new.clientId
  BEGIN ${orderEvent(String(OCCASIONS.saleRevoked))}; END;
  CREATE TRIGGER smsForNewClient AFTER INSERT ON clients
  BEGIN
    INSERT INTO smartSmsEvents (categoryId, clientId, createTime)
    VALUES (${OCCASIONS.newClient}, new.id, unixepoch('subsec') * 1000);
  END;
`

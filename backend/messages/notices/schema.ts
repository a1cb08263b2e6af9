/*
 * Defines the numbers for kinds and states of notices, and the tables and triggers that use them.
 * Booking a document makes a trigger write a row to noticeEvents, where it waits for the service.
 * Notices and their recipients are kept apart from these events and from the standing settings in
 * noticeConfigs. The numbers are written into the trigger SQL as text, so triggers and code agree
 * as long as both come from KIND.
 */
import { STATE } from '../../books/types'

/** The kinds of notice, as the service numbers them. */
export const KIND = {
  goods: 1,
  saleOrder: 2,
  flashSale: 3,
  coupon: 4,
  live: 5,
  integral: 6,
  distribution: 7,
  balance: 8,
  storeOut: 9,
  debt: 10,
  statement: 11,
  discount: 12,
  couponExpiry: 13,
} as const

/** One standing notice each, which the service applies to whatever happens in the shop. */
export const AUTOMATIC: readonly number[] = [
  ...[KIND.saleOrder, KIND.integral, KIND.distribution, KIND.balance, KIND.storeOut],
  ...[KIND.debt, KIND.couponExpiry],
]

/**
 * A notice goes from planned to sent and is not set back; sending looks for planned rows alone.
 */
export const PUSH_STATE = { planned: 2, sent: 3 } as const

/**
 * ELSE stands for receipts, the one other kind that BOOKED lets through, so a booked receipt is
 * noted as kind 8.
 */
const OCCASION = `CASE new.kind
  WHEN 'sale' THEN ${KIND.saleOrder} WHEN 'storeOut' THEN ${KIND.storeOut} ELSE ${KIND.balance} END`

const BOOKED = `new.state = ${STATE.booked} AND new.kind IN ('sale', 'storeOut', 'receipt')`

/**
 * A document without a client takes the one of its source document. If that has none either, no
 * event is written; a null clientId would break the NOT NULL rule and make the booking itself
 * fail.
 */
const NOTE_EVENT = `
  INSERT INTO noticeEvents (businessType, clientId, ordersSn, createTime)
  SELECT ${OCCASION}, clientId, new.ordersSn, unixepoch('subsec') * 1000
  FROM (SELECT coalesce(new.clientId,
    (SELECT clientId FROM documents WHERE id = new.sourceId)) AS clientId)
  WHERE clientId IS NOT NULL`

/**
 * The first trigger sees documents that are booked on insertion, the second sees drafts booked
 * later. The test on the old state keeps a repeated write of the booked state from noting the
 * document again.
 */
export const noticeSchema = `
  -- A notice made by hand, or one that was sent for a document.
  CREATE TABLE notices (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    businessType INTEGER NOT NULL,
    pushTime INTEGER NOT NULL,
    pushState INTEGER NOT NULL,
    record TEXT NOT NULL,
    ordersSn TEXT
  );
  CREATE INDEX noticesByTime ON notices (pushState, pushTime);
  CREATE TABLE noticeRecipients (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    noticeId INTEGER NOT NULL REFERENCES notices ON DELETE CASCADE,
    nickname TEXT NOT NULL,
    clientName TEXT NOT NULL,
    sendTime INTEGER NOT NULL,
    state INTEGER NOT NULL
  );
  CREATE INDEX recipientsOfNotice ON noticeRecipients (noticeId);
  CREATE TABLE noticeConfigs (businessType INTEGER PRIMARY KEY, record TEXT NOT NULL);

  -- What has happened in the shop since the service last looked.
  CREATE TABLE noticeEvents (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    businessType INTEGER NOT NULL,
    clientId INTEGER NOT NULL REFERENCES clients ON DELETE CASCADE,
    ordersSn TEXT NOT NULL,
    createTime INTEGER NOT NULL
  );
  CREATE TRIGGER noticeForBookedDocument AFTER INSERT ON documents
  WHEN ${BOOKED} BEGIN ${NOTE_EVENT}; END;
  CREATE TRIGGER noticeForBookedDraft AFTER UPDATE OF state ON documents
  WHEN old.state = ${STATE.draft} AND ${BOOKED} BEGIN ${NOTE_EVENT}; END;
`

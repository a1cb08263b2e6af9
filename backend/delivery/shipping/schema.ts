/*
 * Holds the SQL that creates the shipping tables, one view and one trigger. A document's delivery
 * and its express order both store the recipient, company and parcel number, and the trigger
 * carries updates from the express order to the delivery. The view adds sender and document data
 * to express orders for reading. Waybills and parcel steps are linked to orders by the text of
 * deliverySn, without a foreign key.
 */
import { STATE } from '../../books/types'

/**
 * Shared by clientDeliveries and deliveries, so a client's stored delivery and a document's have
 * the same shape. The text columns have no default: a writer must give each one, if only as ''.
 * Region ids may be null. Deleting a net point empties deliveryNetId but leaves deliveryNetPhone
 * as it was, while deliveryId has no delete action, so with foreign keys enforced a company in use
 * can't be deleted.
 */
const DELIVERY_COLUMNS = `
    deliveryType INTEGER NOT NULL,
    deliveryId INTEGER REFERENCES deliveryCompanies,
    deliveryNetId INTEGER REFERENCES netPoints ON DELETE SET NULL,
    deliveryNetPhone TEXT NOT NULL,
    deliverySn TEXT NOT NULL,
    contact TEXT NOT NULL,
    contactNumber TEXT NOT NULL,
    recipientProvincesId INTEGER,
    recipientCityId INTEGER,
    recipientCountyId INTEGER,
    toPoint TEXT NOT NULL,
    fixedPoint TEXT NOT NULL,
    beginPoint TEXT NOT NULL,
    carNumber TEXT NOT NULL,
    driverName TEXT NOT NULL,
    driverPhone TEXT NOT NULL`

/**
 * In expressOrderRows an order without a document has a null state, and IS NOT keeps it where !=
 * would drop it; its businessTime falls back to createTime. The trigger runs on updates, not
 * inserts. Its row comparison treats two nulls as equal, so an update that changes none of the
 * copied columns leaves optimisticLockVersion alone. SQLite evaluates all SET values from the old
 * row: moving from company 1 to 3 clears the net point and its phone, while a new contact number
 * keeps both. waybills.deliverySn may be null because the number is made from the row's id after
 * the insert.
 */
export const shippingSchema = `
  -- accredit: 0 not authorised, 1 partly, 2 fully.
  CREATE TABLE cainiaoAccount (accredit INTEGER NOT NULL);
  -- status 1 marks the default sender.
  CREATE TABLE deliverySenders (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    senderName TEXT NOT NULL,
    senderMobile TEXT NOT NULL,
    senderProvincesId INTEGER,
    senderCityId INTEGER,
    senderCountyId INTEGER,
    senderDetailsAddr TEXT NOT NULL,
    status INTEGER NOT NULL DEFAULT 0,
    optimisticLockVersion INTEGER NOT NULL DEFAULT 0
  );
  CREATE TABLE deliveryCompanies (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    name TEXT NOT NULL UNIQUE,
    deliveryType INTEGER NOT NULL,
    logisticsCompanyId INTEGER,
    deliverySenderId INTEGER REFERENCES deliverySenders,
    siteUrl TEXT NOT NULL DEFAULT '',
    orderOnlineType INTEGER,
    cainiaoAddrsDetails TEXT NOT NULL DEFAULT '',
    printTemplateUrl TEXT NOT NULL DEFAULT '',
    printTemplateName TEXT NOT NULL DEFAULT '',
    printTemplateSize TEXT NOT NULL DEFAULT '',
    sfPaymentType INTEGER,
    monthAccount TEXT NOT NULL DEFAULT '',
    sfExpType INTEGER
  );
  CREATE TABLE netPoints (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    deliveryCompanyId INTEGER NOT NULL REFERENCES deliveryCompanies ON DELETE CASCADE,
    name TEXT NOT NULL,
    phone TEXT NOT NULL DEFAULT '',
    address TEXT NOT NULL DEFAULT ''
  );

  CREATE TABLE clientDeliveries (
    clientId INTEGER PRIMARY KEY REFERENCES clients ON DELETE CASCADE,
    ${DELIVERY_COLUMNS}
  );
  -- The id is the document's. One without a row is picked up.
  CREATE TABLE deliveries (
    id INTEGER PRIMARY KEY REFERENCES documents ON DELETE CASCADE,
    optimisticLockVersion INTEGER NOT NULL DEFAULT 0,
    ${DELIVERY_COLUMNS}
  );

  -- One that was added by hand has no document.
  CREATE TABLE expressOrders (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    orderSn TEXT NOT NULL UNIQUE,
    documentId INTEGER UNIQUE REFERENCES documents ON DELETE CASCADE,
    deliveryType INTEGER NOT NULL,
    deliveryCompanyId INTEGER NOT NULL REFERENCES deliveryCompanies,
    logisticsCompanyId INTEGER,
    deliverySenderId INTEGER REFERENCES deliverySenders,
    recipientName TEXT NOT NULL DEFAULT '',
    recipientCellphone TEXT NOT NULL DEFAULT '',
    recipientProvincesId INTEGER,
    recipientCityId INTEGER,
    recipientCountyId INTEGER,
    recipientDetailsAddr TEXT NOT NULL DEFAULT '',
    deliverySn TEXT NOT NULL DEFAULT '',
    remark TEXT NOT NULL DEFAULT '',
    -- Until someone writes one, the remark follows the document's goods.
    hasOwnRemark INTEGER NOT NULL DEFAULT 0,
    printCounts INTEGER NOT NULL DEFAULT 0,
    createTime INTEGER NOT NULL
  );
  -- That of a draft stays out of sight until the draft is sold, unless a buyer waits for her order.
  CREATE VIEW expressOrderRows AS
  SELECT expressOrders.*, coalesce(senderMobile, '') AS senderMobile,
    coalesce(ordersSn, '') AS businessSn, clientId, storeId,
    iif(state = ${STATE.revoked}, 9, 1) AS businessStatus,
    coalesce(businessTime, expressOrders.createTime) AS businessTime
  FROM expressOrders LEFT JOIN documents ON documents.id = documentId
  LEFT JOIN deliverySenders ON deliverySenders.id = deliverySenderId
  WHERE state IS NOT ${STATE.draft} OR documentId IN (SELECT documentId FROM preOrders);

  -- Whoever changes an express order changes its document's delivery with it.
  CREATE TRIGGER deliveryFollowsExpressOrder AFTER UPDATE ON expressOrders BEGIN
    UPDATE deliveries SET optimisticLockVersion = optimisticLockVersion + 1,
      deliveryNetId = iif(deliveryId = new.deliveryCompanyId, deliveryNetId, NULL),
      deliveryNetPhone = iif(deliveryId = new.deliveryCompanyId, deliveryNetPhone, ''),
      deliveryId = new.deliveryCompanyId, deliverySn = new.deliverySn,
      contact = new.recipientName, contactNumber = new.recipientCellphone,
      recipientProvincesId = new.recipientProvincesId, recipientCityId = new.recipientCityId,
      recipientCountyId = new.recipientCountyId, toPoint = new.recipientDetailsAddr
    WHERE id = new.documentId
      AND (deliveryId, deliverySn, contact, contactNumber, toPoint,
        recipientProvincesId, recipientCityId, recipientCountyId)
      IS NOT (new.deliveryCompanyId, new.deliverySn, new.recipientName, new.recipientCellphone,
        new.recipientDetailsAddr, new.recipientProvincesId, new.recipientCityId, new.recipientCountyId);
  END;

  -- The courier's side: the numbers that were given up, and how far each parcel has come.
  CREATE TABLE waybills (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    deliverySn TEXT UNIQUE,
    isCancelled INTEGER NOT NULL DEFAULT 0,
    issueTime INTEGER NOT NULL
  );
  CREATE TABLE parcelSteps (deliverySn TEXT NOT NULL, time INTEGER NOT NULL);
`

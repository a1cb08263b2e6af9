/*
 * Defines the tables of marketplace shops, goods links, orders and order lines, and the view
 * through which orders are read. Links belong to a shop and lines to an order, and both go when
 * their owner is deleted. References to accounts, storehouses, delivery companies and sale
 * documents are set to null instead, so an order outlives them. The converted flag and the total
 * aren't stored but worked out by the view.
 */
import { STATE } from '../../books/types'

/**
 * In the view, an order without a sale has no document state, which coalesce turns into 0. With a
 * sale the flag is 1 until that sale is revoked, and a deleted sale leaves documentId null, so the
 * flag drops back to 0. The total is rounded to two decimals: 2 at 9.9 and 1 at 5 give 24.8, and
 * an order without lines gives 0. The revoked state is written into the SQL as a number when the
 * module loads.
 */
export const marketplaceSchema = `
  CREATE TABLE eshops (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    name TEXT NOT NULL UNIQUE,
    shopType TEXT NOT NULL,
    account TEXT NOT NULL DEFAULT '',
    accountId INTEGER REFERENCES accounts ON DELETE SET NULL,
    storehouseId INTEGER REFERENCES storehouses ON DELETE SET NULL,
    deliveryCompanyId INTEGER REFERENCES deliveryCompanies ON DELETE SET NULL,
    inUse INTEGER NOT NULL DEFAULT 1,
    isAutoTrans INTEGER NOT NULL DEFAULT 0,
    synCustomerRemark INTEGER NOT NULL DEFAULT 0,
    synSallerRemark INTEGER NOT NULL DEFAULT 0,
    sender TEXT NOT NULL DEFAULT '',
    company TEXT NOT NULL DEFAULT '',
    telphone TEXT NOT NULL DEFAULT '',
    zipCode TEXT NOT NULL DEFAULT '',
    address TEXT NOT NULL DEFAULT ''
  );

  -- Which of the company's goods a marketplace's goods stand for.
  CREATE TABLE eshopGoodsMaps (
    eshopId INTEGER NOT NULL REFERENCES eshops ON DELETE CASCADE,
    thirdGoodsId TEXT NOT NULL,
    thirdGoodsSkuid TEXT NOT NULL,
    innerGoodsKey TEXT NOT NULL,
    PRIMARY KEY (eshopId, thirdGoodsId, thirdGoodsSkuid)
  );

  CREATE TABLE eshopOrders (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    orderSn TEXT NOT NULL UNIQUE,
    thirdOrderSn TEXT NOT NULL,
    eshopId INTEGER NOT NULL REFERENCES eshops,
    status TEXT NOT NULL,
    payTime INTEGER NOT NULL,
    isSend INTEGER NOT NULL DEFAULT 0,
    isPrintExpress INTEGER NOT NULL DEFAULT 0,
    thirdOrderRefundCount INTEGER NOT NULL DEFAULT 0,
    -- The sale order that was made from it.
    documentId INTEGER REFERENCES documents ON DELETE SET NULL,
    storehouseId INTEGER REFERENCES storehouses ON DELETE SET NULL,
    accountId INTEGER REFERENCES accounts ON DELETE SET NULL,
    remark TEXT NOT NULL DEFAULT '',
    consignee TEXT NOT NULL,
    cellphone TEXT NOT NULL,
    province TEXT NOT NULL,
    city TEXT NOT NULL,
    district TEXT NOT NULL,
    address TEXT NOT NULL,
    deliveryType INTEGER NOT NULL,
    deliveryId INTEGER REFERENCES deliveryCompanies ON DELETE SET NULL,
    deliverySn TEXT NOT NULL DEFAULT ''
  );

  CREATE TABLE eshopOrderLines (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    orderId INTEGER NOT NULL REFERENCES eshopOrders ON DELETE CASCADE,
    thirdGoodsId TEXT NOT NULL,
    thirdGoodsSkuid TEXT NOT NULL,
    goodsName TEXT NOT NULL,
    skuProperties TEXT NOT NULL,
    picPath TEXT NOT NULL,
    quantity REAL NOT NULL,
    price REAL NOT NULL
  );
  CREATE INDEX eshopOrderLinesByOrder ON eshopOrderLines (orderId);

  -- An order whose sale was revoked or deleted can be made into a sale again.
  CREATE VIEW eshopOrderRows AS
  SELECT eshopOrders.*, eshops.name AS eshopName, shopType,
    eshops.sender AS sender, eshops.address AS sendAddress, eshops.telphone AS sendTelphone,
    coalesce(documents.state != ${STATE.revoked}, 0) AS isTransToWholesaleOrder,
    (SELECT round(total(quantity * price), 2) FROM eshopOrderLines WHERE orderId = eshopOrders.id)
      AS totalAmount
  FROM eshopOrders JOIN eshops ON eshops.id = eshopId
  LEFT JOIN documents ON documents.id = documentId;
`

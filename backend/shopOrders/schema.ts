/*
 * Declares the tables, indexes and view behind the shop orders as one SQL script, with the state
 * numbers written into its text when the module loads. An order carries its consignee and address
 * in columns of its own, without a reference to memberAddresses, so a changed address leaves
 * earlier orders as they were. Deleting a member is declared to take along the addresses and
 * orders, and with an order go its lines and after-sales requests. read.ts goes through the view
 * memberOrderRows, which joins an order to its sale by way of preOrders.
 */
import { MEMBER_ORDER_STATE } from '@/features/shopOrders/types'
import { followsMainUnit } from '../books/catalogue/schema'
import { STATE } from '../books/types'

/**
 * The view needs no other state than these three: any ownState but toDeliver passes through it
 * unchanged.
 */
const { toDeliver, toReceive, cancelled } = MEMBER_ORDER_STATE

/**
 * The order of the CASE branches in the view matters. Take an order whose ownState is toDeliver:
 * with its sale revoked it reads as cancelled even if shipTime is set, because that test comes
 * first; with a booked sale, or a shipTime, it reads as toReceive. The LEFT JOINs keep orders
 * without a sale or a client, and there is one row per order only while preOrders holds at most
 * one row for its number. Once there is a sale, its client counts, so linking the buyer elsewhere
 * no longer moves the order.
 */
export const shopOrdersSchema = `
  CREATE TABLE memberAddresses (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    memberId INTEGER NOT NULL REFERENCES shopMembers ON DELETE CASCADE,
    consignee TEXT NOT NULL,
    consigneeCellphone TEXT NOT NULL,
    provinceId INTEGER,
    cityId INTEGER,
    countyId INTEGER,
    street TEXT NOT NULL
  );

  -- ownState stays at ${toDeliver} once a sale order was made: what became of that tells the rest.
  CREATE TABLE memberOrders (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    ordersSn TEXT NOT NULL UNIQUE,
    ownState INTEGER NOT NULL,
    createTime INTEGER NOT NULL,
    memberId INTEGER NOT NULL REFERENCES shopMembers ON DELETE CASCADE,
    salerId INTEGER REFERENCES staff,
    paymentType TEXT NOT NULL,
    paymentStatus INTEGER NOT NULL DEFAULT 0,
    tradeSn TEXT NOT NULL DEFAULT '',
    -- Into which account the sale order booked the payment.
    accountId INTEGER REFERENCES accounts ON DELETE SET NULL,
    refundedAmount REAL NOT NULL DEFAULT 0,
    deliveryAmount REAL NOT NULL DEFAULT 0,
    deliveryType INTEGER NOT NULL,
    consignee TEXT NOT NULL,
    consigneeCellphone TEXT NOT NULL,
    provinceId INTEGER,
    cityId INTEGER,
    countyId INTEGER,
    street TEXT NOT NULL,
    -- With the names of the area.
    consigneeAddress TEXT NOT NULL,
    businessRemark TEXT NOT NULL DEFAULT '',
    originate INTEGER NOT NULL DEFAULT 1,
    shipTime INTEGER
  );
  CREATE INDEX memberOrdersByMember ON memberOrders (memberId, createTime);

  CREATE TABLE memberOrderLines (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    orderId INTEGER NOT NULL REFERENCES memberOrders ON DELETE CASCADE,
    goodsId INTEGER NOT NULL REFERENCES skus ON DELETE CASCADE,
    unitId INTEGER NOT NULL,
    rate REAL NOT NULL,
    unitQuantity REAL NOT NULL,
    price REAL NOT NULL,
    truePrice REAL NOT NULL,
    discount REAL NOT NULL DEFAULT 100,
    isUseClientLastPrice INTEGER NOT NULL DEFAULT 0,
    promotionType TEXT NOT NULL DEFAULT '',
    promotionDiscount REAL
  );
  CREATE INDEX memberOrderLinesByOrder ON memberOrderLines (orderId);
  ${followsMainUnit('memberOrderLines')}

  -- What a buyer asks for afterwards: afterSalesType "refund", or "rejectAndRefund" with the goods.
  CREATE TABLE memberOrderAfterSales (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    afterSalesSn TEXT NOT NULL UNIQUE,
    orderId INTEGER NOT NULL REFERENCES memberOrders ON DELETE CASCADE,
    afterSalesType TEXT NOT NULL,
    afterSalesState INTEGER NOT NULL DEFAULT 1,
    reason TEXT NOT NULL DEFAULT '',
    refuseReason INTEGER NOT NULL DEFAULT 0,
    refuseRemark TEXT NOT NULL DEFAULT '',
    deliverySn TEXT NOT NULL DEFAULT '',
    createTime INTEGER NOT NULL,
    imgUrls TEXT NOT NULL DEFAULT '[]',
    -- Why the payment service refused the refund.
    payRemark TEXT NOT NULL DEFAULT '',
    sellerRecipientName TEXT NOT NULL DEFAULT '',
    sellerCellphone TEXT NOT NULL DEFAULT '',
    sellerRecipientArea TEXT NOT NULL DEFAULT '',
    sellerToPoint TEXT NOT NULL DEFAULT '',
    refundAmount REAL NOT NULL DEFAULT 0,
    -- What gave the money and the goods back in the books.
    documentId INTEGER REFERENCES documents ON DELETE SET NULL
  );
  CREATE INDEX memberOrderAfterSalesByOrder ON memberOrderAfterSales (orderId);

  -- Until a sale is made, an order belongs to the client that its buyer is linked to now.
  CREATE VIEW memberOrderRows AS
  SELECT memberOrders.*, nickName AS memberName, sale.id AS saleId,
    coalesce(sale.ordersSn, '') AS wholesaleOrdersSn,
    clients.id AS clientId, coalesce(clientName, '') AS clientName,
    CASE
      WHEN ownState != ${toDeliver} THEN ownState
      WHEN sale.id IS NULL OR sale.state = ${STATE.revoked} THEN ${cancelled}
      WHEN sale.state = ${STATE.booked} OR shipTime IS NOT NULL THEN ${toReceive}
      ELSE ${toDeliver}
    END AS state
  FROM memberOrders JOIN shopMembers ON shopMembers.id = memberId
  LEFT JOIN preOrders ON memberOrdersSn = memberOrders.ordersSn
  LEFT JOIN documents AS sale ON sale.id = documentId
  LEFT JOIN clients ON clients.id = iif(sale.id IS NULL, shopMembers.clientId, sale.clientId);
`

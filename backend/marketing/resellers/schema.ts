/*
 * Defines the tables, triggers and views that decide who earns a commission on an order and how
 * much. Two triggers copy the resellers and the rates when an order and its lines are inserted, so
 * later changes to the rules leave existing orders alone. The views work out the amounts from
 * these copies each time they are read, together with refunds, returns and payouts. SQLite creates
 * a trigger only on an existing table, so `memberOrders` and `memberOrderLines` have to be there
 * first.
 */
import { MEMBER_ORDER_STATE } from '@/features/shopOrders/types'
import { STATE } from '../../books/types'

/** A table of what takes part in the scheme. Whatever has no row does. */
const switches = (table: string, key: string, target: string, more = '') => `
  CREATE TABLE ${table} (
    ${key} INTEGER PRIMARY KEY REFERENCES ${target} ON DELETE CASCADE,
    enable INTEGER NOT NULL DEFAULT 1,
    ${more}
    optimisticLockVersion INTEGER NOT NULL DEFAULT 0
  );`

/**
 * Gives the client's id, or NULL where the client or the client's category is switched off. An id
 * that is NULL already stays NULL, and a client without a category is judged by the personal
 * switch alone. The two levels are tested apart: a first reseller who is switched off doesn't cost
 * the second one the commission.
 */
const qualified = (clientId: string) => `
  iif(${clientId} IN (SELECT clientId FROM resellerClients WHERE NOT enable)
    OR (SELECT clientItem FROM clients WHERE id = ${clientId}) IN
      (SELECT clientItemId FROM resellerClientItems WHERE NOT enable), NULL, ${clientId})`

/** What one level gets for a line, whose order kept the rule under which it was placed. */
const commission = (level: string) => `
  (SELECT round(total(round(unitQuantity * iif(${level}Amount > 0, ${level}Amount,
      truePrice * ${level}Rate / 100), 2)), 2)
    FROM resellerLines JOIN memberOrderLines ON memberOrderLines.id = lineId
    WHERE memberOrderLines.orderId = resellerOrders.orderId)`

/**
 * The settings must stay a single row: `commissionOfLine` selects from them, and a second row
 * would insert the same `lineId` twice and fail. Under `uniformRate` a line takes the shop's rates
 * and amounts of 0; otherwise it takes the goods' own, with 0 for blanks. Goods switched off get
 * no line and so earn nothing. For 3 units at a true price of 80, a rate of 5 gives 12, but a
 * fixed amount of 2 gives 6. A commission already paid keeps its amount even after a refund.
 */
export const resellersSchema = `
  CREATE TABLE resellerSettings (
    id INTEGER PRIMARY KEY,
    oneLevelInterestRates REAL NOT NULL DEFAULT 5,
    twoLevelInterestRates REAL NOT NULL DEFAULT 2,
    uniformRate INTEGER NOT NULL DEFAULT 1,
    bindForeverRelation INTEGER NOT NULL DEFAULT 0,
    optimisticLockVersion INTEGER NOT NULL DEFAULT 0
  );
  INSERT INTO resellerSettings (id) VALUES (1);
  ${switches('resellerClientItems', 'clientItemId', 'clientItems')}
  ${switches('resellerClients', 'clientId', 'clients')}
  ${switches(
    ...(['resellerGoods', 'goodsId', 'skus'] as const),
    `oneLevelInterestRates REAL, twoLevelInterestRates REAL,
     oneLevelInterestAmount REAL, twoLevelInterestAmount REAL,`,
  )}

  -- An order keeps the resellers and the rules of the moment at which it was placed.
  CREATE TABLE resellerOrders (
    orderId INTEGER PRIMARY KEY REFERENCES memberOrders ON DELETE CASCADE,
    oneLevelClientId INTEGER REFERENCES clients ON DELETE SET NULL,
    twoLevelClientId INTEGER REFERENCES clients ON DELETE SET NULL
  );
  CREATE TABLE resellerLines (
    lineId INTEGER PRIMARY KEY REFERENCES memberOrderLines ON DELETE CASCADE,
    oneRate REAL NOT NULL, oneAmount REAL NOT NULL,
    twoRate REAL NOT NULL, twoAmount REAL NOT NULL
  );
  CREATE TRIGGER resellersOfOrder AFTER INSERT ON memberOrders BEGIN
    INSERT INTO resellerOrders
    SELECT NEW.id, ${qualified('one.upstreamClientId')}, ${qualified('two.upstreamClientId')}
    FROM shopMembers JOIN clientReferrers AS one ON one.clientId = shopMembers.clientId
    LEFT JOIN clientReferrers AS two ON two.clientId = one.upstreamClientId
    WHERE shopMembers.id = NEW.memberId;
  END;
  CREATE TRIGGER commissionOfLine AFTER INSERT ON memberOrderLines BEGIN
    INSERT INTO resellerLines
    SELECT NEW.id,
      iif(uniformRate, rules.oneLevelInterestRates, coalesce(own.oneLevelInterestRates, 0)),
      iif(uniformRate, 0, coalesce(oneLevelInterestAmount, 0)),
      iif(uniformRate, rules.twoLevelInterestRates, coalesce(own.twoLevelInterestRates, 0)),
      iif(uniformRate, 0, coalesce(twoLevelInterestAmount, 0))
    FROM resellerSettings AS rules LEFT JOIN resellerGoods AS own ON own.goodsId = NEW.goodsId
    WHERE coalesce(own.enable, 1);
  END;

  -- A commission is paid while the expense that paid it is booked.
  CREATE TABLE resellerPayouts (
    orderId INTEGER NOT NULL REFERENCES memberOrders ON DELETE CASCADE,
    level INTEGER NOT NULL,
    documentId INTEGER NOT NULL REFERENCES documents ON DELETE CASCADE,
    PRIMARY KEY (orderId, level, documentId)
  );

  CREATE VIEW paidCommissions AS
  SELECT orderId, level FROM resellerPayouts JOIN documents ON documents.id = documentId
  WHERE documents.state = ${STATE.booked};

  -- A row for each level of each order. A buyer who has her money back, or has brought the whole sale
  -- back, has paid nothing to share in.
  CREATE VIEW resellerCommissions AS
  SELECT orderId, level, resellerClientId,
    iif(NOT isPaid AND (refundedAmount > 0 OR (
      SELECT round(sum(needAmount), 2) <= 0 FROM documents
      WHERE (id = saleId OR sourceId = saleId) AND state = ${STATE.booked})), 0, amount) AS amount,
    shopMembers.id AS resellerId, clients.clientName AS resellerName, isPaid,
    memberOrderRows.state = ${MEMBER_ORDER_STATE.completed} AS isCompleted
  FROM (SELECT *, (orderId, level) IN (SELECT * FROM paidCommissions) AS isPaid FROM (
    SELECT orderId, 1 AS level, oneLevelClientId AS resellerClientId, ${commission('one')} AS amount
    FROM resellerOrders WHERE oneLevelClientId IS NOT NULL
    UNION ALL
    SELECT orderId, 2, twoLevelClientId, ${commission('two')}
    FROM resellerOrders WHERE twoLevelClientId IS NOT NULL
  ))
  JOIN memberOrderRows ON memberOrderRows.id = orderId
  JOIN clients ON clients.id = resellerClientId
  LEFT JOIN shopMembers ON shopMembers.clientId = resellerClientId;
`

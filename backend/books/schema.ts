/*
 * Composes one SQL script for SQLite out of text pieces, splicing in column lists from
 * `definitionsOf` and conditions on a document's kind from `kindIs`. Tables store what was
 * entered, while stock, open amounts and balances are views that work them out from booked
 * documents at each read, so a revoked document drops out by its state alone. The views build on
 * one another: `stockMoves` feeds the stock and serial number views, `documentAmounts` feeds
 * `openOrders` and the books of clients and suppliers, and `accountFlow` feeds `accountBalances`.
 * Triggers write the few derived values that are stored, such as a document's `place`, a line's
 * initial batch and a client's corrected points. A booking record must therefore go in after its
 * document, whose `place` it sets.
 */
import { definitionsOf } from '../frame/columns'
import { INITIAL_BATCH } from './batches'
import { followsMainUnit } from './catalogue/schema'
import { CLIENT_COLUMNS } from './clients'
import { kindIs } from './kinds'
import { OPERATION } from './operations'
import { SUPPLIER_COLUMNS } from './suppliers'
import { HEADER_COLUMNS, LINE_COLUMNS } from './types'

/** Who and what documents name. */
const registers = `
  -- Store 0 is the public one: its accounts serve every store.
  CREATE TABLE stores (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    name TEXT NOT NULL UNIQUE,
    sortValue INTEGER NOT NULL DEFAULT 100,
    -- Phone and address, as JSON.
    details TEXT NOT NULL DEFAULT '{}'
  );
  CREATE TABLE storehouses (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    name TEXT NOT NULL UNIQUE,
    storeId INTEGER NOT NULL REFERENCES stores,
    administratorId INTEGER REFERENCES staff ON DELETE SET NULL,
    status INTEGER NOT NULL DEFAULT 1,
    showOrder INTEGER NOT NULL DEFAULT 100
  );
  CREATE TABLE accounts (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    name TEXT NOT NULL UNIQUE,
    accountType INTEGER NOT NULL DEFAULT 1,
    storeId INTEGER REFERENCES stores,
    status INTEGER NOT NULL DEFAULT 1,
    showOrder INTEGER NOT NULL DEFAULT 100
  );
  -- cid 0 marks an item that is built in.
  CREATE TABLE accountItems (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    name TEXT NOT NULL UNIQUE,
    isEnable INTEGER NOT NULL DEFAULT 1,
    cid INTEGER NOT NULL DEFAULT 1
  );

  -- Every whole consumeAmount earns pointIncome points; with cashState 1, point points pay amount.
  CREATE TABLE pointRules (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    consumeAmount REAL NOT NULL DEFAULT 1,
    pointIncome INTEGER NOT NULL DEFAULT 1,
    cashState INTEGER NOT NULL DEFAULT 0,
    point INTEGER NOT NULL DEFAULT 100,
    amount REAL NOT NULL DEFAULT 1,
    discountState INTEGER NOT NULL DEFAULT 0,
    defaultDiscountState INTEGER NOT NULL DEFAULT 0,
    uniformDiscountState INTEGER NOT NULL DEFAULT 0,
    defaultDiscount REAL NOT NULL DEFAULT 100
  );
  CREATE TABLE goodsWithoutPoints (
    pointRuleId INTEGER NOT NULL REFERENCES pointRules ON DELETE CASCADE,
    goodsId INTEGER NOT NULL REFERENCES skus ON DELETE CASCADE,
    PRIMARY KEY (pointRuleId, goodsId)
  );
  CREATE TABLE clientItems (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    name TEXT NOT NULL UNIQUE,
    isShow INTEGER NOT NULL DEFAULT 1,
    showOrder INTEGER NOT NULL DEFAULT 100,
    priceStatus INTEGER NOT NULL DEFAULT 0,
    sysType INTEGER NOT NULL DEFAULT 0,
    pointRuleId INTEGER REFERENCES pointRules ON DELETE SET NULL
  );
  CREATE TABLE clientItemPoints (
    pointRuleId INTEGER NOT NULL REFERENCES pointRules ON DELETE CASCADE,
    minPoint INTEGER NOT NULL,
    discount REAL NOT NULL,
    clientItem INTEGER REFERENCES clientItems ON DELETE SET NULL,
    PRIMARY KEY (pointRuleId, minPoint)
  );
  CREATE TABLE clients (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    ${definitionsOf(CLIENT_COLUMNS)}
    baseScore INTEGER NOT NULL DEFAULT 0,
    serialCardNumber TEXT NOT NULL DEFAULT '',
    viewShopState INTEGER NOT NULL DEFAULT 1,
    createTime INTEGER NOT NULL
  );

  CREATE TABLE suppliers (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    ${definitionsOf(SUPPLIER_COLUMNS)}
    remark TEXT NOT NULL DEFAULT '',
    createTime INTEGER NOT NULL
  );

  CREATE TABLE batches (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    goodsId INTEGER NOT NULL REFERENCES skus ON DELETE CASCADE,
    batchSn TEXT NOT NULL,
    produceDate INTEGER,
    expireDate INTEGER,
    UNIQUE (goodsId, batchSn)
  );
`

/** What happened. The columns are explained with their records in `types.ts`. */
const documents = `
  CREATE TABLE documentNumbers (stem TEXT PRIMARY KEY, last INTEGER NOT NULL);
  CREATE TABLE documents (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    ordersSn TEXT NOT NULL UNIQUE,
    kind TEXT NOT NULL,
    state INTEGER NOT NULL,
    optimisticLockVersion INTEGER NOT NULL DEFAULT 0,
    businessTime INTEGER NOT NULL,
    createTime INTEGER NOT NULL,
    updateTime INTEGER NOT NULL,
    handlerId INTEGER NOT NULL REFERENCES staff,
    storeId INTEGER NOT NULL REFERENCES stores,
    ${definitionsOf(HEADER_COLUMNS)}
    printCounts INTEGER NOT NULL DEFAULT 0,
    -- In the order of booking. What goods cost follows it.
    place INTEGER
  );
  CREATE INDEX documentsByKind ON documents (kind, businessTime);
  CREATE INDEX documentsByClient ON documents (clientId, businessTime);
  CREATE INDEX documentsBySupplier ON documents (supplierId, businessTime) WHERE supplierId IS NOT NULL;
  CREATE INDEX documentsBySource ON documents (sourceId);

  CREATE TABLE documentLines (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    documentId INTEGER NOT NULL REFERENCES documents ON DELETE CASCADE,
    ${definitionsOf(LINE_COLUMNS)}
    showOrder INTEGER NOT NULL
  );
  CREATE INDEX documentLinesByDocument ON documentLines (documentId, showOrder);
  CREATE INDEX documentLinesByGoods
    ON documentLines (goodsId, documentId, direction, quantity, lineStorehouseId, costPrice);
  CREATE INDEX documentLinesByBatch ON documentLines (batchId) WHERE batchId IS NOT NULL;
  CREATE INDEX documentLinesBySource ON documentLines (sourceLineId) WHERE sourceLineId IS NOT NULL;
  ${followsMainUnit('documentLines')}
  -- The first purchase price tells what goods have cost that were never bought here.
  CREATE TRIGGER firstPurchasePrice AFTER UPDATE OF factoryPrice ON goodsUnits
  WHEN new.main AND new.factoryPrice > 0 AND old.factoryPrice = 0 AND NOT EXISTS (
    SELECT 1 FROM documentLines CROSS JOIN documents ON documents.id = documentId
    WHERE goodsId = new.goodsId AND state = 2 AND direction > 0 AND ${kindIs((kind) => kind.setsCost)})
  BEGIN
    UPDATE documentLines SET costPrice = new.factoryPrice, guessedCost = new.factoryPrice
    WHERE goodsId = new.goodsId AND costPrice = 0;
  END;

  -- The lines whose price no longer counts as their client's last price.
  CREATE TABLE clearedLastPrices (lineId INTEGER PRIMARY KEY REFERENCES documentLines ON DELETE CASCADE);
  CREATE TABLE documentSerialNos (
    lineId INTEGER NOT NULL REFERENCES documentLines ON DELETE CASCADE,
    serialNo TEXT NOT NULL,
    PRIMARY KEY (lineId, serialNo)
  );
  CREATE INDEX documentSerialNosByNumber ON documentSerialNos (serialNo);

  CREATE TABLE documentPayments (
    documentId INTEGER NOT NULL REFERENCES documents ON DELETE CASCADE,
    position INTEGER NOT NULL,
    accountId INTEGER NOT NULL REFERENCES accounts,
    amount REAL NOT NULL,
    payType TEXT NOT NULL,
    tradeSn TEXT,
    -- 0 when the client pays out of her stored balance.
    movesMoney INTEGER NOT NULL,
    PRIMARY KEY (documentId, position)
  );
  CREATE INDEX documentPaymentsByAccount ON documentPayments (accountId);

  CREATE TABLE documentSettlements (
    documentId INTEGER NOT NULL REFERENCES documents ON DELETE CASCADE,
    orderId INTEGER NOT NULL REFERENCES documents,
    amount REAL NOT NULL,
    PRIMARY KEY (documentId, orderId)
  );
  CREATE INDEX documentSettlementsByOrder ON documentSettlements (orderId);

  -- The micro-shop's orders that a sale was made from. None is in two sales.
  CREATE TABLE preOrders (
    memberOrdersSn TEXT PRIMARY KEY,
    documentId INTEGER NOT NULL REFERENCES documents ON DELETE CASCADE
  );
  CREATE INDEX preOrdersByDocument ON preOrders (documentId);

  CREATE TABLE documentImages (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    documentId INTEGER NOT NULL REFERENCES documents ON DELETE CASCADE,
    imgId INTEGER NOT NULL,
    UNIQUE (documentId, imgId)
  );

  -- By number, so that the records of a deleted draft stay.
  CREATE TABLE operationRecords (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    orderSn TEXT NOT NULL,
    operateId INTEGER NOT NULL,
    operateText TEXT NOT NULL,
    userId INTEGER NOT NULL REFERENCES staff,
    operateTime INTEGER NOT NULL
  );
  CREATE INDEX operationRecordsByOrder ON operationRecords (orderSn);
  CREATE TRIGGER documentTakesPlace AFTER INSERT ON operationRecords
  WHEN new.operateId = ${OPERATION.book.operateId}
  BEGIN UPDATE documents SET place = new.id WHERE ordersSn = new.orderSn; END;
`

/**
 * Such a document carries out what an order deferred, so the two must not count twice. A deferred
 * sale of 10 gives number 0, availableNumber -10 and woutNumber 10. Storing out 4 of it then gives
 * -4, 0 and -4, which leaves 4 fewer on the shelf, still 10 fewer available and 6 waiting. The
 * text names no table: in `stockMoves` it tests the line's own document, but inside `handedOver`
 * the inner `documents` hides the outer one, so there it tests the document that did the handing
 * over.
 */
const HANDS_OVER = kindIs((kind) => kind.stock === 'handedOver')

/** What a line adds to the goods that wait at the warehouse's door, in its direction. */
const WAITING = `iif(${HANDS_OVER}, -quantity, isDeferred * quantity)`

/** What a line of an order has had handed over so far, if it goes in that direction. */
const handedOver = (direction: number, line = 'id') => `(
  SELECT round(total(handed.quantity), 6)
  FROM documentLines AS handed CROSS JOIN documents ON documents.id = handed.documentId
  WHERE handed.sourceLineId = documentLines.${line} AND handed.direction = ${direction}
    AND state = 2 AND ${HANDS_OVER})`

/**
 * Has no brackets of its own and must end in its WHERE condition, because `debtChange` appends
 * `AND movesMoney` to it. It needs a `documents` row in the query around it. `total` gives 0 where
 * there are no payments; `sum` would give null, and the open amount would be null with it. The two
 * uses differ on purpose: a sale of 100 paid with 30 in cash and 70 from the stored balance has a
 * `realAmount` of 100, so nothing stays open, but a `debtChange` of 100 - 30 = 70, which uses up
 * the balance.
 */
const PAID = 'SELECT round(total(amount), 6) FROM documentPayments WHERE documentId = documents.id'

/**
 * Both columns stand in every window of `openOrders`. PARTITION BY takes nulls as equal, so a
 * client's documents without a supplier still form one group. SQLite can move a condition such as
 * `clientId = 5` down into a subquery with windows only when all of its windows partition by that
 * column. Drop the column from one of them and the results for a named client may stay right, but
 * the whole books are read to find them.
 */
const PARTY = 'clientId, supplierId'
/**
 * A return carries its sale's id in `sourceId` and a sale without a source falls back on its own,
 * so sale 7 and the returns from it share group 7. With 100 open on the sale and -30 on a later
 * return, the group comes to 70: the sale keeps 70 and the return 0. An order alone in its group
 * keeps its open amount whole. A sale with nothing open is filtered out beforehand, so its return
 * stands alone and keeps its -30. The party comes first although the id would separate the sales,
 * for the reason given at `PARTY`.
 */
const SALE_WITH_RETURNS = `${PARTY}, coalesce(sourceId, id)`

/** What is left of an open amount, where all of its group come to `sum`: the oldest are settled first. */
function leftOf(open: string, sum: string, group: string): string {
  // What remains of the sum for this row once the newer rows of the same sign have taken their
  // part. The order is descending, so the preceding rows are the newer ones, and `id` decides
  // between equal times, without which two orders could swap shares from one read to the next. The
  // newest row has an empty frame, for which `total` gives 0 and not null. With a sum of 50 and
  // orders of 40, 30 and 30, oldest first, the newest gets 50, the middle one 50 - 30 = 20 and the
  // oldest 50 - 60 = -10.
  const withoutNewer = (sign: 'max' | 'min') => `${sum} - total(${sign}(${open}, 0)) OVER (
    PARTITION BY ${group} ORDER BY businessTime DESC, id DESC ROWS BETWEEN UNBOUNDED PRECEDING AND 1 PRECEDING)`
  // Holds the remainder between 0 and the row's own open amount, so 50, 20 and -10 from the
  // example above become 30, 20 and 0, which add up to the sum again. A sum greater than all the
  // orders leaves each at its full amount, and a sum of the other sign brings them to 0. The
  // second branch is the mirror for amounts below 0: -30 with a remainder of -20 gives -20. An
  // open amount of 0 also takes that branch and stays 0. With two arguments, SQLite's `min` and
  // `max` compare values within a row and do not aggregate.
  return `iif(${open} > 0, max(min(${open}, ${withoutNewer('max')}), 0), min(max(${open}, ${withoutNewer('min')}), 0))`
}

/**
 * What follows from the booked documents (state 2). SQLite adds floats with compensation, so a sum
 * rounded to 6 places is the exact decimal. Round your own sums alike.
 */
const figures = `
  -- Goods that wait to leave are there but not available. Those that wait to come in are neither,
  -- and from another warehouse only what has left it waits.
  CREATE VIEW stockMoves AS
  SELECT documentLines.id AS lineId, documentId, goodsId, lineStorehouseId AS storehouseId, batchId,
    iif(isDeferred, 0, direction * quantity) AS number,
    iif(direction < 0, iif(${HANDS_OVER}, 0, -quantity), iif(isDeferred, 0, quantity)) AS availableNumber,
    iif(direction < 0, ${WAITING}, 0) AS woutNumber,
    iif(direction > 0, iif(${kindIs((kind) => kind.carries)}, ${handedOver(-1, 'sourceLineId')}, ${WAITING}), 0) AS winNumber
  FROM documentLines CROSS JOIN documents ON documents.id = documentId
  WHERE state = 2;

  CREATE VIEW stock AS
  SELECT goodsId, storehouseId, round(sum(number), 6) AS number,
    round(sum(availableNumber), 6) AS availableNumber,
    round(sum(woutNumber), 6) AS woutNumber, round(sum(winNumber), 6) AS winNumber
  FROM stockMoves GROUP BY goodsId, storehouseId;

  CREATE VIEW batchStock AS
  SELECT batchId, goodsId, storehouseId, round(sum(number), 6) AS number,
    round(sum(availableNumber), 6) AS availableNumber
  FROM stockMoves WHERE batchId IS NOT NULL GROUP BY goodsId, batchId, storehouseId;

  -- The serial numbers that can be sold.
  CREATE VIEW serialNoStock AS
  SELECT goodsId, storehouseId, serialNo
  FROM documentSerialNos JOIN stockMoves USING (lineId)
  GROUP BY goodsId, storehouseId, serialNo HAVING sum(sign(availableNumber)) > 0;

  -- The serial numbers that the shop has, sold or not, and those that wait to come in: none comes a second time.
  CREATE VIEW heldSerialNos AS
  SELECT goodsId, storehouseId, serialNo, sum(sign(number)) > 0 AS isThere
  FROM documentSerialNos JOIN stockMoves USING (lineId)
  GROUP BY goodsId, storehouseId, serialNo HAVING sum(sign(number) + sign(winNumber)) > 0;

  -- The serial numbers that are with clients, and so can come back: a client's order took them last, and they have left.
  CREATE VIEW soldSerialNos AS
  SELECT goodsId, serialNo FROM (
    SELECT goodsId, serialNo, kind, direction, max(place)
    FROM documentSerialNos JOIN documentLines ON documentLines.id = lineId
    CROSS JOIN documents ON documents.id = documentId
    WHERE state = 2 AND ${kindIs((kind) => kind.stock === 'owned')}
    GROUP BY goodsId, serialNo)
  WHERE direction < 0 AND ${kindIs((kind) => kind.party === 'client')}
    AND (goodsId, serialNo) NOT IN (SELECT goodsId, serialNo FROM heldSerialNos);

  -- The lines with what has been stored out or in of them, in main units.
  CREATE VIEW orderLines AS
  SELECT documentLines.*, ${handedOver(-1)} AS outNumber, ${handedOver(1)} AS inNumber
  FROM documentLines;

  -- Every document with what was paid with it, what has been settled since, and what is open.
  CREATE VIEW documentAmounts AS
  SELECT *, iif(state = 2, round(needAmount - realAmount - receiptFinished, 6), 0) AS receiptRemain
  FROM (
    SELECT documents.*, (${PAID}) AS realAmount,
      (SELECT round(total(amount), 6)
        FROM documentSettlements CROSS JOIN documents AS receipt ON receipt.id = documentId
        WHERE orderId = documents.id AND receipt.state = 2 AND documents.state = 2) AS receiptFinished,
      round((needAmount - (${PAID} AND movesMoney)) * CASE
        WHEN ${kindIs((kind) => kind.party === 'client')} THEN 1
        WHEN ${kindIs((kind) => kind.party === 'supplier')} THEN -1 ELSE 0 END, 6) + 0 AS debtChange
    FROM documents);

  -- What the open orders of a client or supplier still ask for; below 0 where the shop owes it. What came back
  -- of a sale comes off that first. All else that was not paid for an order by name pays the oldest ones, so
  -- the newest ask for the balance, and none for more. Name the party, or everybody's are worked out.
  CREATE VIEW openOrders AS
  SELECT id, clientId, supplierId, round(${leftOf('rest', 'balance', PARTY)}, 6) AS asked
  FROM (
    SELECT *, ${leftOf('open', 'withReturns', SALE_WITH_RETURNS)} AS rest
    FROM (
      SELECT *, total(open) OVER (PARTITION BY ${SALE_WITH_RETURNS}) AS withReturns
      FROM (
        SELECT id, kind, clientId, supplierId, sourceId, businessTime,
          iif(needAmount < 0, max(receiptRemain, min(needAmount - realAmount, 0)),
            min(receiptRemain, max(needAmount - realAmount, 0))) AS open,
          total(iif(clientId, debtChange, -debtChange)) OVER (PARTITION BY ${PARTY}) AS balance
        FROM documentAmounts WHERE state = 2)
      WHERE ${kindIs((kind) => kind.isOrder)} AND open != 0));

  -- A balance above 0 is what the client owes.
  CREATE VIEW clientBooks AS
  SELECT clients.*, coalesce(clientItems.name, '') AS clientItemName, pointRuleId,
    (SELECT round(total(debtChange), 6) FROM documentAmounts
      WHERE clientId = clients.id AND state = 2) AS balance,
    baseScore + (SELECT total(scoreChange) FROM documents
      WHERE clientId = clients.id AND state = 2) AS score
  FROM clients LEFT JOIN clientItems ON clientItems.id = clientItem;

  -- A balance above 0 is what the shop owes.
  CREATE VIEW supplierBooks AS
  SELECT suppliers.*, (SELECT round(total(debtChange), 6) FROM documentAmounts
    WHERE supplierId = suppliers.id AND state = 2) AS balance
  FROM suppliers;

  -- Every movement of money, with its document. A transfer has a row for each of its two accounts.
  CREATE VIEW accountFlow AS
  SELECT documents.*, documentId, position, accountId, payType, tradeSn, amount,
    max(amount, 0) AS inAmount, max(-amount, 0) AS outAmount
  FROM documentPayments CROSS JOIN documents ON documents.id = documentId
  WHERE state = 2 AND movesMoney;

  CREATE VIEW accountBalances AS
  SELECT id AS accountId,
    (SELECT round(total(amount), 6) FROM accountFlow WHERE accountId = accounts.id) AS balance
  FROM accounts;
`

/**
 * The body of a trigger; `which` picks rows of `linesWithoutBatch` by its columns and the
 * trigger's `new`. The batch must be inserted first, or the UPDATE would find none and write null
 * again. DISTINCT and NOT EXISTS keep to one initial batch for each goods, as the unique key on
 * `batches` demands. The alias `line` is needed because a bare `goodsId` in the inner query would
 * mean the batch's own. Lines that have got their batch leave the view, so a second run changes
 * nothing, and while batches are switched off the view is empty and neither statement does
 * anything.
 */
const toInitialBatch = (which: string) => `
    INSERT INTO batches (goodsId, batchSn)
      SELECT DISTINCT goodsId, '${INITIAL_BATCH}' FROM linesWithoutBatch AS line WHERE ${which}
        AND NOT EXISTS (SELECT 1 FROM batches WHERE goodsId = line.goodsId AND batchSn = '${INITIAL_BATCH}');
    UPDATE documentLines SET batchId = (
      SELECT id FROM batches WHERE goodsId = documentLines.goodsId AND batchSn = '${INITIAL_BATCH}')
    WHERE id IN (SELECT lineId FROM linesWithoutBatch WHERE ${which});`

/**
 * What came before its goods were kept in batches, or by opening stock or a count that names none, is
 * of their initial batch, or nobody could sell it. A draft still waits for its batch to be chosen.
 */
const initialBatches = `
  CREATE VIEW linesWithoutBatch AS
  SELECT documentLines.id AS lineId, documentId, goodsId FROM documentLines
  CROSS JOIN documents ON documents.id = documentId
  CROSS JOIN skus ON skus.id = goodsId CROSS JOIN spus ON spus.id = spuId
  WHERE batchId IS NULL AND state = 2 AND batchEnable
    AND (SELECT json IN ('1', '"1"', 'true') FROM companyConfig WHERE configKey = 'goodsBatchEnable');

  CREATE TRIGGER bookedWithoutBatch AFTER INSERT ON documentLines WHEN new.batchId IS NULL
  BEGIN ${toInitialBatch('lineId = new.id')} END;
  CREATE TRIGGER draftIsBooked AFTER UPDATE OF state ON documents WHEN new.state = 2 AND old.state = 1
  BEGIN ${toInitialBatch('documentId = new.id')} END;
  CREATE TRIGGER goodsBeginBatches AFTER UPDATE OF batchEnable ON spus WHEN new.batchEnable
  BEGIN ${toInitialBatch('goodsId IN (SELECT id FROM skus WHERE spuId = new.id)')} END;
  CREATE TRIGGER skuJoinsBatchGoods AFTER UPDATE OF spuId ON skus WHEN new.spuId != old.spuId
  BEGIN ${toInitialBatch('goodsId = new.id')} END;
  CREATE TRIGGER companyBeginsBatches AFTER INSERT ON companyConfig WHEN new.configKey = 'goodsBatchEnable'
  BEGIN ${toInitialBatch('true')} END;
`

/**
 * Gives 0, or the shortfall as a number below 0: a score of 15 gives 0 and one of -20 gives -20.
 * Callers subtract it, which raises their value by what is lacking. `clientId` is an SQL
 * expression and not a number, so that each trigger can name its own row. The score is read from
 * the view after the change was written, so it already includes the document at hand. For an id
 * without a client the result is null, which callers must keep out of their sums.
 */
const lackingPoints = (clientId: string) =>
  `(SELECT min(score, 0) FROM clientBooks WHERE id = ${clientId})`

/**
 * With 30 points left, a document that takes 50 brings the score to -20, so its `scoreChange`
 * becomes -50 + 20 = -30 and the score 0. Drafts are left alone, as their points do not count yet,
 * and the test of `clientId` keeps a null out of `scoreChange`. Writing the column sets off
 * `pointsAreChanged` in turn, which then finds nothing lacking. There this step must come before
 * the one on `baseScore`: the document bears the shortfall if it can, and the client's base only
 * makes up what remains, as when a sale is revoked whose points were spent.
 */
const takesWhatIsLeft = `
    UPDATE documents SET scoreChange = scoreChange - ${lackingPoints('documents.clientId')}
    WHERE id = new.id AND state = 2 AND clientId;`

/**
 * Nobody's points fall below 0. Those that a document takes back may be spent: it then takes what is left.
 * One that was revoked, or is another client's now, leaves the difference without a document.
 */
const pointsEndAtZero = `
  CREATE TRIGGER pointsAreTaken AFTER INSERT ON documents WHEN new.scoreChange < 0
  BEGIN ${takesWhatIsLeft} END;
  CREATE TRIGGER pointsAreChanged AFTER UPDATE OF state, clientId, scoreChange ON documents
  WHEN old.scoreChange OR new.scoreChange
  BEGIN ${takesWhatIsLeft}
    UPDATE clients SET baseScore = baseScore - ${lackingPoints('old.clientId')}
    WHERE id = old.clientId;
  END;
`

/**
 * The order matters for the triggers: SQLite refuses CREATE TRIGGER on a table that does not
 * exist, so `documents` has to precede the last two parts. For the same reason `goodsUnits`,
 * `skus`, `spus` and `companyConfig` must be there before this script runs. Foreign keys and the
 * names inside views are looked up when they are used, so those may point ahead. The statements
 * have no IF NOT EXISTS, so running the script again on the same database fails at the first
 * table.
 */
export const booksSchema = registers + documents + figures + initialBatches + pointsEndAtZero

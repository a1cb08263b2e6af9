import { followsMainUnit } from '../../books/catalogue/schema'
import { FIRST_COMMODITY } from '../../goods/publishing'

/**
 * A SKU becomes a commodity when it is first listed, wherever that happens, and stays one when it is
 * taken off. What is null follows the catalogue, until the shop sets a value of its own.
 */
export const commoditiesSchema = `
  CREATE TABLE deliveryFeeTemplets (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    templetName TEXT NOT NULL,
    isDefault INTEGER NOT NULL DEFAULT 0,
    templateType INTEGER NOT NULL DEFAULT 1,
    items TEXT NOT NULL
  );

  CREATE TABLE commodities (
    id INTEGER PRIMARY KEY,
    goodsId INTEGER NOT NULL UNIQUE REFERENCES skus ON DELETE CASCADE,
    name TEXT,
    description TEXT,
    defaultPic TEXT,
    weight REAL,
    minimum REAL NOT NULL DEFAULT 0,
    restrictionQuantity REAL,
    restrictionPeriod INTEGER NOT NULL DEFAULT 0,
    isBest INTEGER NOT NULL DEFAULT 0,
    isHot INTEGER NOT NULL DEFAULT 0,
    isNew INTEGER NOT NULL DEFAULT 0,
    visibleLevel INTEGER NOT NULL DEFAULT 0,
    isVirtual INTEGER NOT NULL DEFAULT 0,
    deliveryFeeTempletId INTEGER REFERENCES deliveryFeeTemplets,
    hasOwnPictures INTEGER NOT NULL DEFAULT 0,
    optimisticLockVersion INTEGER NOT NULL DEFAULT 0
  );
  CREATE INDEX commoditiesByTemplet ON commodities (deliveryFeeTempletId);
  CREATE TRIGGER newSkuIsListed AFTER INSERT ON skus WHEN new.wechatShopOnsaleStatus BEGIN
    INSERT OR IGNORE INTO commodities (id, goodsId, deliveryFeeTempletId)
    VALUES (${FIRST_COMMODITY} + new.id, new.id, (SELECT id FROM deliveryFeeTemplets WHERE isDefault));
  END;
  CREATE TRIGGER skuIsListed AFTER UPDATE OF wechatShopOnsaleStatus ON skus
  WHEN new.wechatShopOnsaleStatus BEGIN
    INSERT OR IGNORE INTO commodities (id, goodsId, deliveryFeeTempletId)
    VALUES (${FIRST_COMMODITY} + new.id, new.id, (SELECT id FROM deliveryFeeTemplets WHERE isDefault));
  END;

  CREATE TABLE commodityClientItems (
    commodityId INTEGER NOT NULL REFERENCES commodities ON DELETE CASCADE,
    clientItemId INTEGER NOT NULL REFERENCES clientItems ON DELETE CASCADE,
    PRIMARY KEY (commodityId, clientItemId)
  );
  CREATE TABLE commodityUnits (
    commodityId INTEGER NOT NULL REFERENCES commodities ON DELETE CASCADE,
    unitId INTEGER NOT NULL,
    onSale INTEGER,
    price REAL,
    marketPrice REAL,
    barCode TEXT,
    PRIMARY KEY (commodityId, unitId)
  );
  ${followsMainUnit('commodityUnits', 'commodityId IN (SELECT id FROM commodities WHERE goodsId = new.goodsId)')}
  -- Without a commodity, a main picture of a goods item with specs.
  CREATE TABLE commodityPictures (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    spuId INTEGER NOT NULL REFERENCES spus ON DELETE CASCADE,
    commodityId INTEGER REFERENCES commodities ON DELETE CASCADE,
    imgId INTEGER NOT NULL REFERENCES pictures ON DELETE CASCADE,
    showOrder INTEGER NOT NULL DEFAULT 0
  );
  INSERT INTO sqlite_sequence VALUES ('commodityPictures', 700000);
  CREATE INDEX commodityPicturesBySpu ON commodityPictures (spuId, commodityId);

  -- What the shop asks for one unit of a commodity. unitId is 0 while the goods has no main unit.
  CREATE VIEW commodityPrices AS
  SELECT commodities.id AS commodityId, commodities.goodsId, goodsUnits.unitId, main, rate, position,
    coalesce(own.onSale, main) AS onSale, coalesce(own.price, salePrice) AS price, marketPrice,
    coalesce(own.barCode, goodsUnits.barCode) AS barCode
  FROM commodities JOIN goodsUnits USING (goodsId)
  LEFT JOIN commodityUnits AS own
    ON own.commodityId = commodities.id AND own.unitId = goodsUnits.unitId;

  -- Every SKU as the shop's list knows it, whether it was ever listed or not.
  CREATE VIEW shopSkus AS
  SELECT skus.id AS goodsId, skus.spuId, skus.position, skus.goodsSn, skus.isOnSale AS goodsIsOnSale,
    wechatShopOnsaleStatus AS isOnSale, commodities.id AS commodityId,
    coalesce(commodities.weight, skus.weight, 0) AS weight, coalesce(isBest, 0) AS isBest,
    coalesce(isHot, 0) AS isHot, coalesce(isNew, 0) AS isNew, coalesce(visibleLevel, 0) AS visibleLevel,
    coalesce(isVirtual, 0) AS isVirtual, iif(commodities.id IS NULL,
      (SELECT id FROM deliveryFeeTemplets WHERE isDefault), deliveryFeeTempletId) AS deliveryFeeTempletId,
    coalesce(own.price, salePrice) AS price
  FROM skus JOIN goodsUnits ON goodsUnits.goodsId = skus.id AND main
  LEFT JOIN commodities ON commodities.goodsId = skus.id
  LEFT JOIN commodityUnits AS own
    ON own.commodityId = commodities.id AND own.unitId = goodsUnits.unitId;

  -- A commodity as the shop shows it, with the price of its main unit.
  CREATE VIEW shopCommodities AS
  SELECT commodities.id, commodities.goodsId, goods.spuId, goods.goodsSn, goods.skuEnable,
    goods.wechatShopOnsaleStatus AS isOnSale,
    coalesce(commodities.name, originalName) || substr(goods.name, length(originalName) + 1) AS name,
    coalesce(commodities.defaultPic, goods.imgUrl) AS defaultPic,
    coalesce(commodities.weight, goods.weight) AS weight, commodityPrices.price, goods.unitId,
    goods.unit, minimum, restrictionQuantity, restrictionPeriod, isBest, isHot, isNew, visibleLevel,
    isVirtual, deliveryFeeTempletId, commodities.optimisticLockVersion
  FROM commodities JOIN goods ON goods.id = commodities.goodsId
  JOIN commodityPrices ON commodityId = commodities.id AND main;
`

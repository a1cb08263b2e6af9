/**
 * Another unit in the main unit's place is a correction, as none of the quantities changes. What was
 * kept for the old one follows, or it would be taken for what the goods may later have under that name.
 */
export const followsMainUnit = (table: string, isOfGoods = 'goodsId = new.goodsId') => `
  CREATE TRIGGER ${table}FollowMainUnit AFTER UPDATE OF unitId ON goodsUnits
  WHEN new.main AND new.unitId != old.unitId BEGIN
    UPDATE OR REPLACE ${table} SET unitId = new.unitId WHERE unitId = old.unitId AND ${isOfGoods};
  END;`

/**
 * The view `goods` takes a SKU's unit, barcode and prices from its `goodsUnits` row with `main =
 * 1`, so each SKU must keep exactly one: with none it drops out of the view, with two it appears
 * twice. Its name joins the spec values in order of `propertyId`: "Shirt" with "Red" and "L" reads
 * "Shirt Red/L", and without values the NULL from `group_concat` leaves plain "Shirt". Its picture
 * is the SKU's own before one shared by the item, then by `cover` and `showOrder`, never a video.
 * The insert into `sqlite_sequence` must follow an AUTOINCREMENT table, which creates it; the
 * first `goodsMedia` id is then 500001.
 */
export const goodsSchema = `
  CREATE TABLE brands (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    name TEXT NOT NULL UNIQUE,
    isShow INTEGER NOT NULL DEFAULT 1,
    showOrder INTEGER NOT NULL DEFAULT 100
  );
  CREATE TABLE categories (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    name TEXT NOT NULL,
    pid INTEGER NOT NULL DEFAULT 0,
    level INTEGER NOT NULL DEFAULT 0,
    imgUrl TEXT,
    isShow INTEGER NOT NULL DEFAULT 1,
    ifShow INTEGER NOT NULL DEFAULT 1,
    showOrder INTEGER NOT NULL DEFAULT 100
  );
  CREATE TABLE units (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    name TEXT NOT NULL UNIQUE,
    enable INTEGER NOT NULL DEFAULT 1,
    showOrder INTEGER NOT NULL DEFAULT 100
  );
  CREATE TABLE specs (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    name TEXT NOT NULL UNIQUE,
    defaultType INTEGER NOT NULL DEFAULT 0
  );
  CREATE TABLE specGroups (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    propertyId INTEGER NOT NULL REFERENCES specs ON DELETE CASCADE,
    name TEXT NOT NULL
  );
  CREATE TABLE specValues (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    propertyId INTEGER NOT NULL REFERENCES specs ON DELETE CASCADE,
    groupId INTEGER NOT NULL REFERENCES specGroups ON DELETE CASCADE,
    name TEXT NOT NULL,
    showOrder INTEGER NOT NULL DEFAULT 100,
    defaultType INTEGER NOT NULL DEFAULT 0,
    status INTEGER NOT NULL DEFAULT 1
  );
  CREATE TABLE goodsAttributes (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    name TEXT NOT NULL,
    columnName TEXT NOT NULL UNIQUE,
    type INTEGER NOT NULL,
    options TEXT NOT NULL DEFAULT '[]',
    state INTEGER NOT NULL DEFAULT 1
  );

  CREATE TABLE spus (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    name TEXT NOT NULL,
    skuEnable INTEGER NOT NULL DEFAULT 0,
    spuBarCode TEXT NOT NULL DEFAULT '',
    blandId INTEGER REFERENCES brands,
    specs TEXT NOT NULL DEFAULT '',
    remark TEXT NOT NULL DEFAULT '',
    description TEXT NOT NULL DEFAULT '',
    showOrder INTEGER NOT NULL DEFAULT 100,
    serialnoEnable INTEGER NOT NULL DEFAULT 0,
    batchEnable INTEGER NOT NULL DEFAULT 0,
    skuPriceEnable INTEGER NOT NULL DEFAULT 0,
    skuSysAttrEnable INTEGER NOT NULL DEFAULT 0,
    shelfLife INTEGER,
    shelfLifeType INTEGER NOT NULL DEFAULT 2,
    expiredWarning INTEGER,
    expiredWarningType INTEGER NOT NULL DEFAULT 2,
    originAddress TEXT NOT NULL DEFAULT '',
    sellPoint TEXT NOT NULL DEFAULT '',
    startingAge INTEGER,
    endAge INTEGER,
    homeTextileType INTEGER,
    postStatus INTEGER NOT NULL DEFAULT 0,
    postContent TEXT NOT NULL DEFAULT '',
    attributes TEXT NOT NULL DEFAULT '{}',
    createTime INTEGER NOT NULL,
    updateTime INTEGER NOT NULL
  );
  CREATE TABLE spuCategories (
    spuId INTEGER NOT NULL REFERENCES spus ON DELETE CASCADE,
    categoryId INTEGER NOT NULL REFERENCES categories,
    position INTEGER NOT NULL DEFAULT 0,
    PRIMARY KEY (spuId, categoryId)
  );
  CREATE INDEX spuCategoriesByCategory ON spuCategories (categoryId);

  CREATE TABLE skus (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    spuId INTEGER NOT NULL REFERENCES spus ON DELETE CASCADE,
    position INTEGER NOT NULL DEFAULT 0,
    goodsSn TEXT NOT NULL UNIQUE,
    isOnSale INTEGER NOT NULL DEFAULT 1,
    weight REAL,
    warnNumberLow REAL,
    warnNumberTop REAL,
    wechatShopOnsaleStatus INTEGER NOT NULL DEFAULT 0,
    optimisticLockVersion INTEGER NOT NULL DEFAULT 0
  );
  CREATE INDEX skusBySpu ON skus (spuId, position);
  CREATE TABLE skuSpecValues (
    goodsId INTEGER NOT NULL REFERENCES skus ON DELETE CASCADE,
    propertyId INTEGER NOT NULL REFERENCES specs,
    propertyValueId INTEGER NOT NULL REFERENCES specValues,
    PRIMARY KEY (goodsId, propertyId)
  );
  CREATE INDEX skuSpecValuesByValue ON skuSpecValues (propertyValueId);

  -- Every SKU has its main unit here, with unitId 0 while none was chosen.
  -- One of this unit holds switchRate of unitTo, and rate of the main unit.
  CREATE TABLE goodsUnits (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    goodsId INTEGER NOT NULL REFERENCES skus ON DELETE CASCADE,
    unitId INTEGER NOT NULL DEFAULT 0,
    main INTEGER NOT NULL,
    position INTEGER NOT NULL DEFAULT 0,
    rate REAL NOT NULL DEFAULT 1,
    unitTo INTEGER,
    switchRate REAL,
    barCode TEXT,
    salePrice REAL NOT NULL DEFAULT 0,
    factoryPrice REAL NOT NULL DEFAULT 0,
    lowestTradePrice REAL
  );
  CREATE INDEX goodsUnitsByGoods ON goodsUnits (goodsId, position);
  CREATE INDEX goodsUnitsByBarCode ON goodsUnits (barCode);
  CREATE TABLE goodsClientPrices (
    goodsId INTEGER NOT NULL REFERENCES skus ON DELETE CASCADE,
    unitId INTEGER NOT NULL,
    clientItemId INTEGER NOT NULL,
    price REAL NOT NULL,
    PRIMARY KEY (goodsId, unitId, clientItemId)
  );
  ${followsMainUnit('goodsClientPrices')}

  -- A row without goodsId is a main picture of a goods item with specs. A video has a videoId.
  CREATE TABLE goodsMedia (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    spuId INTEGER NOT NULL REFERENCES spus ON DELETE CASCADE,
    goodsId INTEGER REFERENCES skus ON DELETE CASCADE,
    imgId INTEGER,
    url TEXT NOT NULL DEFAULT '',
    videoId INTEGER,
    cover INTEGER NOT NULL DEFAULT 0,
    showOrder INTEGER NOT NULL DEFAULT 0
  );
  -- A relation's id is never that of its picture, so that a mix-up shows.
  INSERT INTO sqlite_sequence VALUES ('goodsMedia', 500000);
  CREATE INDEX goodsMediaBySpu ON goodsMedia (spuId, goodsId);
  CREATE INDEX goodsMediaByGoods ON goodsMedia (goodsId);

  CREATE TABLE storageLocations (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    storehouseId INTEGER NOT NULL,
    name TEXT NOT NULL,
    UNIQUE (storehouseId, name)
  );
  CREATE TABLE goodsStorageLocations (
    goodsId INTEGER NOT NULL REFERENCES skus ON DELETE CASCADE,
    locationId INTEGER NOT NULL REFERENCES storageLocations,
    position INTEGER NOT NULL DEFAULT 0,
    PRIMARY KEY (goodsId, locationId)
  );

  CREATE TABLE serialNoRemarks (
    goodsId INTEGER NOT NULL REFERENCES skus ON DELETE CASCADE,
    serialNo TEXT NOT NULL,
    remark TEXT NOT NULL,
    PRIMARY KEY (goodsId, serialNo)
  );

  -- Numbers that were handed out, so that two people never get the same one.
  CREATE TABLE issuedGoodsSns (goodsSn TEXT PRIMARY KEY);

  -- kind is 'spu' or 'sku'.
  CREATE TABLE barcodeConfigs (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    kind TEXT NOT NULL UNIQUE,
    barcodeType TEXT NOT NULL DEFAULT 'ean13',
    status INTEGER NOT NULL DEFAULT 0,
    factoryCode TEXT,
    startCode TEXT,
    optimisticLockVersion INTEGER NOT NULL DEFAULT 0
  );

  -- A SKU as lists and documents name it: with its goods item, its spec values and its main unit.
  CREATE VIEW goods AS
  SELECT skus.*, spus.name AS originalName, spus.skuEnable, spus.spuBarCode, spus.blandId, spus.specs,
    spus.remark, spus.serialnoEnable, spus.batchEnable, spus.shelfLife, spus.createTime, spus.updateTime,
    spus.name || coalesce(' ' || (
      SELECT group_concat(name, '/') FROM (
        SELECT specValues.name FROM skuSpecValues JOIN specValues ON specValues.id = propertyValueId
        WHERE goodsId = skus.id ORDER BY skuSpecValues.propertyId)), '') AS name,
    (SELECT categoryId FROM spuCategories WHERE spuId = spus.id ORDER BY position LIMIT 1) AS categoryId,
    coalesce((SELECT url FROM goodsMedia
      WHERE spuId = spus.id AND coalesce(goodsId, skus.id) = skus.id AND videoId IS NULL
      ORDER BY goodsId IS NULL, cover DESC, showOrder LIMIT 1), '') AS imgUrl,
    goodsUnits.unitId, coalesce(units.name, '') AS unit, coalesce(goodsUnits.barCode, '') AS barCode,
    goodsUnits.salePrice AS tradePrice, goodsUnits.factoryPrice, goodsUnits.lowestTradePrice
  FROM skus
  JOIN spus ON spus.id = skus.spuId
  JOIN goodsUnits ON goodsUnits.goodsId = skus.id AND goodsUnits.main = 1
  LEFT JOIN units ON units.id = goodsUnits.unitId;
`

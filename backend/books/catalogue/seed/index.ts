/*
 * Fills the catalogue's tables: units and barcode settings in `furnishCatalogue`, all the rest in
 * `seedGoods`. The brands, categories and spec values go in before the goods, because
 * `insertGoods` finds them by name. The pictures of the categories come last, as they are taken
 * from the goods just inserted. Creation times are worked out from a goods item's place in the
 * assortment.
 */
import type { SeedOptions } from '../../../frame/area'
import type { Database } from '../../../frame/database'
import { assortment } from './assortment'
import { GOODS, UNIT_NAMES } from './fixedGoods'
import { insertGoods } from './insertGoods'
import { SHELVES } from './shelves'

/**
 * The set keeps a brand that stands on several shelves, such as 好味来, from being inserted twice.
 * The two added by hand are on no shelf.
 */
const BRANDS = [...new Set([...SHELVES.flatMap((shelf) => shelf.brands), '牧云', '棉语'])]

const CATEGORIES = [
  ...SHELVES.map((shelf) => shelf.category),
  ['家电数码', '小家电'],
  ['服饰鞋帽', '服装'],
]

/**
 * Variants find their values here by name alone, so a name should occur under one spec only, and
 * each colour and size in `CLOTHES` has to be listed.
 */
const SPECS = {
  颜色: ['红色', '蓝色', '黑色', '白色', '灰色', '绿色'],
  尺码: ['S', 'M', 'L', 'XL', 'XXL'],
  口味: ['原味', '香辣', '五香', '番茄'],
}

/** By warehouse id. */
const STORAGE_LOCATIONS = {
  1: ['A-01', 'A-02', 'A-03', 'B-01', 'B-02'],
  2: ['前排货架', '后排货架'],
}

/** Each category shows the first goods in it or below it. */
const PICTURES_OF_CATEGORIES = `
  UPDATE categories SET imgUrl = (
    SELECT url FROM categories AS own
    JOIN spuCategories ON categoryId = own.id JOIN goodsMedia USING (spuId)
    WHERE categories.id IN (own.id, own.pid) ORDER BY spuId LIMIT 1)`

const DAY = 24 * 60 * 60 * 1000
/**
 * The two numbers share no factor, so 10007 goods in a row get different remainders. With a common
 * factor, times would repeat sooner.
 */
const SCATTER = { step: 6183, span: 10007 }

export function furnishCatalogue(db: Database): void {
  // The order gives the ids: `unitIdOf` counts places in `UNIT_NAMES` from 1, so the table must be
  // empty before this.
  for (const name of UNIT_NAMES) db.insert('units', { name })
  db.insert('barcodeConfigs', { kind: 'spu', status: 1, factoryCode: '29100001', startCode: '1' })
  db.insert('barcodeConfigs', { kind: 'sku', status: 1, factoryCode: '29200001', startCode: '1' })
}

function seedDictionaries(db: Database): void {
  for (const name of BRANDS) db.insert('brands', { name })
  for (const [parent, name] of CATEGORIES) {
    // A parent is inserted at its first child and found again for the next: 酒水饮料 goes in once for
    // its three shelves. The search is by name only, so no child may bear a parent's name.
    const known = db.value<number>('SELECT id FROM categories WHERE name = ?', parent)
    const pid = known ?? db.insert('categories', { name: parent })
    db.insert('categories', { name, pid, level: 1 })
  }
  for (const [spec, values] of Object.entries(SPECS)) {
    const propertyId = db.insert('specs', { name: spec })
    const groupId = db.insert('specGroups', { propertyId, name: '默认分组' })
    values.forEach((name, index) => {
      db.insert('specValues', { propertyId, groupId, name, showOrder: index + 1 })
    })
  }
  for (const [storehouseId, names] of Object.entries(STORAGE_LOCATIONS)) {
    for (const name of names) db.insert('storageLocations', { storehouseId, name })
  }
}

function seedAttributes(db: Database): void {
  const seasons = ['春夏', '秋冬', '四季'].map((value) => ({ value }))
  db.insert('goodsAttributes', { name: '材质', columnName: 'attribute1', type: 1 })
  db.insert('goodsAttributes', {
    name: '适用季节',
    columnName: 'attribute2',
    type: 2,
    options: JSON.stringify(seasons),
  })
}

/**
 * The goods list shows the newest first. It opens on the fixed goods, and after them the kinds of
 * one product lie far apart, as in a shop that has grown over the years.
 */
function ageInMinutes(index: number): number {
  const fixedCount = Object.keys(GOODS).length
  // The fixed goods are 0 to 10 minutes old. Then index 11 gives 11 + 68013 % 10007 = 7982 and
  // index 12 gives 4158, so neighbours land days apart, all within about a week.
  return index < fixedCount ? index : fixedCount + ((index * SCATTER.step) % SCATTER.span)
}

export function seedGoods(db: Database, options: SeedOptions): void {
  seedDictionaries(db)
  seedAttributes(db)
  const newest = Date.now() - 120 * DAY
  assortment(options.goods).forEach((goods, index) => {
    insertGoods(db, goods, newest - ageInMinutes(index) * 60_000)
  })
  db.run(PICTURES_OF_CATEGORIES)
}

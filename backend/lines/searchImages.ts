import type { Clause } from '../books/catalogue/search'
import type { Database } from '../frame/database'
import type { Input } from '../frame/input'
import type { WireGoods } from '@/domain/lines/wire'

/** How long the pictures of a goods item are on their way into the index. */
const UPLOAD_MS = 5000

/** The picture index: the SKUs that can be found by a photo. */
export const searchImagesSchema = `
  CREATE TABLE searchImages (
    goodsId INTEGER PRIMARY KEY REFERENCES skus ON DELETE CASCADE,
    uploadTime INTEGER NOT NULL
  );`

/** 0 not in the index, 1 in it, 2 being uploaded. */
export const IMAGE_STATUS = { none: 0, indexed: 1, uploading: 2 } as const

const statusOf = (goodsId: string) => `coalesce((
  SELECT CASE WHEN uploadTime > unixepoch('subsec') * 1000 - ${UPLOAD_MS}
    THEN ${IMAGE_STATUS.uploading} ELSE ${IMAGE_STATUS.indexed} END
  FROM searchImages WHERE goodsId = ${goodsId}), ${IMAGE_STATUS.none})`

/** This request names one category, and means the goods of those below it too. */
const branchClause = (categoryId: number | undefined): Clause => [
  `spus.id IN (
    WITH RECURSIVE branch (id) AS (
      SELECT ? UNION SELECT categories.id FROM categories JOIN branch ON pid = branch.id)
    SELECT spuId FROM spuCategories JOIN branch ON categoryId = branch.id)`,
  categoryId,
]

/** Only goods with pictures, stopped ones too unless the request says otherwise. */
export function imageClauses(input: Input): Clause[] {
  const clauses: Clause[] = [[`skus.id IN (SELECT id FROM goods WHERE imgUrl <> '')`]]
  if (input.text('categoryIdsStr')) clauses.push(branchClause(input.number('categoryIdsStr')))
  if (input.text('isOnSale')) clauses.push(['isOnSale = ?', Number(input.flag('isOnSale'))])
  if (input.text('searchImageStatus')) {
    clauses.push([`${statusOf('skus.id')} = ?`, input.number('searchImageStatus')])
  }
  return clauses
}

export const withImageStatus = <Row extends WireGoods & { goodId: number }>(
  db: Database,
  rows: Row[],
) =>
  rows.map((row) => ({
    ...row,
    searchImageStatus: db.value<number>(`SELECT ${statusOf('?')}`, row.goodId),
  }))

/** The SKUs that a photo can find. */
export const indexedGoods = (db: Database) =>
  db
    .all<{ goodsId: number }>(
      `SELECT goodsId FROM searchImages JOIN skus ON skus.id = goodsId
       WHERE isOnSale = 1 AND ${statusOf('skus.id')} = ${IMAGE_STATUS.indexed} ORDER BY goodsId`,
    )
    .map(({ goodsId }) => goodsId)

export function addToIndex(db: Database, goodsIds: number[]): void {
  for (const goodsId of goodsIds) {
    db.run('INSERT OR REPLACE INTO searchImages VALUES (?, ?)', goodsId, Date.now())
  }
}

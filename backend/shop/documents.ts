/*
 * Keeps each group of shop settings as one JSON text under a fixed name. Storing replaces the
 * whole document, so callers that change a part must read and merge first.
 */
import type { Database } from '../frame/database'

/** Settings of the micro-shop that are stored as they are sent. */
export const shopDocumentsSchema =
  'CREATE TABLE shopDocuments (name TEXT PRIMARY KEY, json TEXT NOT NULL);'

type Name = 'banners' | 'imUser' | 'notice' | 'payConfig' | 'returnAddress' | 'serviceTags' | 'shop'

export function readShopDocument<Document>(db: Database, name: Name): Document | undefined {
  const json = db.value<string>('SELECT json FROM shopDocuments WHERE name = ?', name)
  // Undefined means that nothing is stored under the name. The type is the caller's word; the
  // content isn't checked.
  return json === undefined ? undefined : (JSON.parse(json) as Document)
}

export function storeShopDocument<Document>(db: Database, name: Name, document: Document) {
  db.run('INSERT OR REPLACE INTO shopDocuments VALUES (?, ?)', name, JSON.stringify(document))
  return document
}

export const removeShopDocument = (db: Database, name: Name) =>
  void db.run('DELETE FROM shopDocuments WHERE name = ?', name)

import { DMS_FILES } from '@/foundation/core/commonDataInterface/dmsFiles'
import { openEndpoint, type Endpoint } from './area'

/** Publishes a document on the content delivery server, for production and development alike. */
export function dmsDocument(name: keyof typeof DMS_FILES, document: object): Endpoint[] {
  return DMS_FILES[name].map((file) => openEndpoint(`/cdn/dms/prod/${file}.json`, () => document))
}

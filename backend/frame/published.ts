import { DMS_FILES } from '@/foundation/core/commonDataInterface/dmsFiles'
import { openEndpoint, type Endpoint } from './area'

/** One that holds links is made from the stand-in's address. */
type Document = object | ((origin: string) => object)

/** Publishes a document on the content delivery server, for production and development alike. */
export function dmsDocument(name: keyof typeof DMS_FILES, document: Document): Endpoint[] {
  return DMS_FILES[name].map((file) =>
    openEndpoint(`/cdn/dms/prod/${file}.json`, ({ origin }) =>
      typeof document === 'function' ? document(origin) : document,
    ),
  )
}

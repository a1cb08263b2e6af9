import { diraServices, type Envelope, type RequestOptions } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'

// The SMS service is a server of its own.

export const post = <Reply>(path: string, body?: object, options?: RequestOptions) =>
  diraServices.fullPathHttpPost<Reply>(ServerConfig.cloudServer + path, body, options)

export const postEncode = <Reply>(path: string, form?: object, options?: RequestOptions) =>
  diraServices.fullPathPostEncode<Reply>(ServerConfig.cloudServer + path, form, options)

export type Optional<Payload> = Envelope<Sent<Payload> | null | undefined>

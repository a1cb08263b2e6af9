/*
 * Sends requests to the SMS service, with a body or as a form, by joining ServerConfig.cloudServer
 * and the path, which therefore brings its own leading slash.
 */
import { diraServices, type FormFields, type RequestOptions } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'

// The SMS service is a server of its own.

export const post = <Reply>(path: string, body?: object, options?: RequestOptions) =>
  diraServices.fullPathHttpPost<Reply>(ServerConfig.cloudServer + path, body, options)

export const postEncode = <Reply>(path: string, form?: FormFields, options?: RequestOptions) =>
  diraServices.fullPathPostEncode<Reply>(ServerConfig.cloudServer + path, form, options)

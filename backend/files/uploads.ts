/*
 * Takes a picture in two steps. First issueUploadForm writes down what is allowed, signs it and
 * hands it to the client; then takeUpload gets it back with the file, checks signature, time and
 * name, and stores the picture in the shop that the policy names. This module remembers nothing
 * between the steps but the signing key, so whatever the second step needs to know of the first
 * must be in the policy.
 */
import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import type { LibraryPicture, UploadForm } from '@/foundation/services/pictures/types'
import { type Call, requireRight, shopNamed, type ShopName, type Shops } from '../frame/area'
import { refuse } from '../frame/replies'
import { addPicture, newStoreName } from './pictures'
import { storageOf } from './storage'

export const UPLOAD_PATH = '/img/upload'

/** Of the picture with the code to which the micro-shop's buyers transfer money. */
export const PAY_CODE_MODULE = 'wechatShopQrcodeTransferAlbum'

const MAX_BYTES = 10 * 1024 * 1024
const FORM_LIFE_MS = 10 * 60_000

/** What one upload form allows. */
interface Policy {
  shop: ShopName
  storeName: string
  module: string
  name: string
  expiresAt: number
  /** The answer names the picture with its host and no scheme, as the cloud does for some. */
  host?: string
}

/**
 * The key is made anew when the module loads, so a form issued before a restart is refused after
 * it.
 */
const secret = randomBytes(32)
const sign = (policy: string) => createHmac('sha256', secret).update(policy).digest()

export function issueUploadForm(
  { input, origin, shop, user }: Call,
  { answersHost = false } = {},
): UploadForm {
  const module = input.text('module')
  // The module becomes the first part of the store name, so slashes and dots are kept out of it.
  if (!/^\w+$/.test(module)) refuse('参数 module 不正确')
  if (module === PAY_CODE_MODULE) requireRight(user, 'payConfig')
  const allowed: Policy = {
    shop,
    storeName: newStoreName(module),
    module,
    name: input.text('fileName'),
    expiresAt: Date.now() + FORM_LIFE_MS,
    ...(answersHost && { host: new URL(origin).host }),
  }
  const policy = Buffer.from(JSON.stringify(allowed)).toString('base64')
  return {
    host: origin + UPLOAD_PATH,
    policy,
    signature: sign(policy).toString('base64'),
    accessid: 'stand-in',
    callback: '',
    storeName: allowed.storeName,
  }
}

function policyOf(form: FormData): Policy {
  const policy = String(form.get('policy'))
  const expected = sign(policy)
  const sent = Buffer.from(String(form.get('signature')), 'base64')
  // timingSafeEqual throws on buffers of different lengths, so the lengths are compared first.
  if (sent.length !== expected.length || !timingSafeEqual(sent, expected)) {
    refuse('上传凭证无效', { status: 403 })
  }
  const allowed: Policy = JSON.parse(Buffer.from(policy, 'base64').toString())
  // The key sent must be the store name that was signed. That name ends up in a UNIQUE url, so one
  // form cannot store two pictures in the same shop.
  if (allowed.expiresAt < Date.now() || allowed.storeName !== form.get('key')) {
    refuse('上传凭证已失效，请重试', { status: 403 })
  }
  return allowed
}

const FIRST_BYTES = {
  'image/jpeg': /^ffd8ff/,
  'image/png': /^89504e47/,
  'image/gif': /^47494638/,
  'image/webp': /^52494646.{8}57454250/,
}

/** The app calls every picture a JPEG, so the bytes tell what it is. */
function typeOf(bytes: Buffer): string {
  // Twelve bytes are 24 hex digits, just enough for the longest pattern: WebP has RIFF, four bytes
  // of any value, then WEBP.
  const start = bytes.toString('hex', 0, 12)
  const known = Object.entries(FIRST_BYTES).find(([, pattern]) => pattern.test(start))
  return known?.[0] ?? refuse('只能上传图片')
}

export async function takeUpload(shops: Shops, form: FormData): Promise<LibraryPicture> {
  const { shop, storeName, module, name, host = '' } = policyOf(form)
  const file = form.get('file')
  if (!(file instanceof Blob)) refuse('缺少图片')
  if (file.size > MAX_BYTES) refuse('图片大小不能大于10M')
  const { usedSize, totalSize } = storageOf(shopNamed(shops, shop))
  // Both limits are checked on the size alone, before the file is read into a buffer. A file that
  // fills the quota exactly still fits.
  if (usedSize + file.size > totalSize) refuse('存储空间不足')
  const bytes = Buffer.from(await file.arrayBuffer())
  const picture = { name, module, type: typeOf(bytes), bytes }
  const added = addPicture(shopNamed(shops, shop), picture, storeName)
  // Only the answer carries the host; the library keeps the address without it.
  return { ...added, url: host + added.url }
}

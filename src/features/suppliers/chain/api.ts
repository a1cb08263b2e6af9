/*
 * Reads, makes and removes the link between a supplier and his company, and fetches and shortens
 * the invitation address used when he has no account yet. Every reply passes through accepted
 * before anything in it is used. The invitation takes two calls in order: getInviteUrl gives the
 * long address, which shorten then exchanges for a short one.
 */
import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'

/** The link between a supplier's record and his own company. */
interface SupplierChain {
  id: number
  companyName: string
  supplierCellphone: string
  supplierCid: number
}

/** Null while he is not linked. */
export async function getSupplierChain(supplierId: number) {
  const path = '/admin/inner/supplierChain/getSupplierChain.ac'
  const chain = accepted(
    await diraServices.post<Envelope<SupplierChain>>(path, undefined, { params: { supplierId } }),
  )
  // A missing, zero or negative id counts as not linked, so callers get either null or a chain
  // whose id is above 0 and can be passed to deleteSupplierChain.
  return chain?.id && chain.id > 0 ? { ...chain, id: chain.id } : null
}

/** Gives what the back end says of it. */
export async function saveSupplierChain(
  link: { supplierId: number; supplierCellphone: string },
  captcha: string,
): Promise<string> {
  const path = '/admin/inner/supplierChain/saveSupplierChain.ac'
  // The link travels in the body, the captcha in the query string.
  const reply = await diraServices.post<Envelope>(path, link, { params: { captcha } })
  accepted(reply)
  return reply.content ?? '绑定成功'
}

export async function deleteSupplierChain(chainId: number): Promise<void> {
  const path = '/admin/inner/supplierChain/deleteSupplierChain.ac'
  accepted(await diraServices.post<Envelope>(path, undefined, { params: { chainId } }))
}

/** The link that carries the company's referral code. */
export async function getInviteUrl(): Promise<string | undefined> {
  const reply = await diraServices.post<Envelope & { backUrl: string }>(
    '/admin/share/getInviteUrl.ac',
    undefined,
    { ignoreError: true },
  )
  // Called for its check alone: the address is not in the content but beside it in the envelope,
  // so it is read from the reply itself.
  accepted(reply)
  return reply.backUrl ?? undefined
}

export async function shorten(longUrl: string) {
  const options = { params: { longUrl }, withoutSession: true, ignoreError: true }
  const address = `${ServerConfig.shareServer}/shorten`
  return accepted(await diraServices.fullPathHttpGet<Envelope<string>>(address, options))
}

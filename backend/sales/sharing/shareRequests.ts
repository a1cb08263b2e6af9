/*
 * Answers a request for a mini program code of a sale or return: it reads the document, puts its
 * number and the given uuid into a page path, and returns the code for that path as base64.
 */
import { readAsked } from '../../books/documents'
import { endpoint } from '../../frame/area'
import { ok } from '../../frame/replies'
import { miniProgramCode, releasedVersion } from '../../session/miniProgram'

/** What WeChat's side does for a shared order. */
export const shareRequests = [
  endpoint('/push/wxa/order/zel/createWxaQrcodeBase64.ac', async (call) => {
    const { uuid, ordersSn } = call.input.json<{ uuid: string; ordersSn: string }>({
      uuid: 'text',
      ordersSn: 'text',
    })
    const order = readAsked(call, ordersSn, 'sale', 'saleReturn')
    const query = new URLSearchParams({ uuid, ordersSn: order.ordersSn })
    const path = `pages/start/index?goPage=offlineDetail&${query}`
    // Only whether a release exists matters here, not which one.
    const isOwn = releasedVersion(call.db) !== undefined
    return Response.json(ok({ base64: await miniProgramCode(path, isOwn) }))
  }),
]

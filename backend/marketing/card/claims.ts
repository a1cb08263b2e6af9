/*
 * Serves the code that leads clients to the page for taking the card, for a company that one of
 * the open shops belongs to.
 */
import type { Hono } from 'hono'
import { type Area, shopsIn, type Shops } from '../../frame/area'
import { ok, refuse } from '../../frame/replies'
import { companyOf } from '../../session/company'
import { miniProgramCode } from '../../session/miniProgram'

/** The mini-program code of the page on which clients take the card. */
function mountClaimCode(app: Hono, shops: Shops): void {
  app.post('/cvo/zsm/memberCard/:kind/:cid/createWxaQrcodeBase64.ac', async ({ req }) => {
    const cid = Number(req.param('cid'))
    if (!shopsIn(shops).some(({ db }) => companyOf(db).id === cid)) refuse('公司不存在')
    // A missing header or one that is not a number becomes 0, so the path always carries a number
    // for the salesperson.
    const salerId = Number(req.header('accSalerIdKey')) || 0
    const path = `pages/start/index?goPage=receiveCard&cid=${cid}&salerId=${salerId}`
    return Response.json(
      ok({ base64: await miniProgramCode(path, req.param('kind') === 'deposit') }),
    )
  })
}

export const claimsArea: Area = { mount: mountClaimCode }

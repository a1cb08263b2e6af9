/*
 * Drives registration, sign-in and password recovery through the whole app, with a visitor playing
 * a phone that carries its session from reply to request. The tests share one set of shops in a
 * temporary folder, so companies made by one test are still there in the next, and each test
 * registers numbers of its own. Codes and carrier tokens are taken straight from the first shop's
 * database, where the server keeps them before sign-in.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { afterAll, expect, it } from 'vitest'
import type { Envelope } from '@/foundation/core/http/replies'
import { createStandIn } from '../../app'
import { areas } from '../../areas'
import { codeInPicture } from '../../frame/pictureCode'
import { openShops } from '../../shops'
import { ACCOUNTS } from '../accounts'
import type { Answer } from '../../testShop'
import { issueLoginToken } from './registration'

const folder = mkdtempSync(path.join(tmpdir(), 'corvio-'))
const shops = openShops(folder)
afterAll(() => rmSync(folder, { recursive: true }))

/** A phone, which keeps the session that a reply names. */
function visitor(app = createStandIn(shops)) {
  // One object serves all requests of a visitor, so a changed session goes out with the next
  // request. Two visitors never share it.
  const headers = { ZELSessionSID: '' }
  async function send(address: string, sent: object = {}) {
    const body = JSON.stringify(sent)
    const response = await app.request(`/zel${address}`, { method: 'POST', headers, body })
    // A reply without the header leaves the session as it was.
    headers.ZELSessionSID = response.headers.get('ZELSessionSID') ?? headers.ZELSessionSID
    return response
  }
  const ask = async <Payload>(address: string, sent?: object): Promise<Answer<Envelope<Payload>>> =>
    (await send(address, sent)).json()
  const status = async (address: string, sent?: object) => (await ask(address, sent)).statusCode
  const picture = async () =>
    codeInPicture((await ask<string>('/captchaImage.ac?type=base64')).object)
  return {
    send,
    ask,
    status,
    picture,
    // Fetches a fresh picture code for each try. The status is 1 when a code was sent, 3 for a
    // registered number and 0 for other refusals.
    askForCode: async (cellphone: string) =>
      status('/getSmsByMv3.ac', {
        cellphone,
        verifyCode: 'corvioap',
        captchaVerifyParam: await picture(),
      }),
    // The industry numbers are fixed; the restart test expects the names that belong to 2 and 5.
    register: (cellphone: string, password = 'secret') =>
      status('/registerByMobile.ac', {
        cellphone,
        password,
        industryAttributeId: 2,
        industryId: 5,
      }),
    signIn: (userName: string, password = 'secret') =>
      status('/admin/login.ac', { userName, password }),
  }
}

/**
 * Reads the code from the database in place of a text message. Codes for registration and recovery
 * are both kept in the web shop, whatever company the number belongs to.
 */
function codeFor(phone: string) {
  const smsCode = shops.web.value<string>('SELECT code FROM smsCodes WHERE phone = ?', phone)
  return { smsCode }
}

/**
 * Takes the carrier's way, which leaves a passed proof in the session without any code. The order
 * matters: the token gives the proof, the proof allows the registration, and only then is there an
 * account to sign in to.
 */
async function registered(phone: string) {
  const owner = visitor()
  await owner.ask('/loginTokenVerify.ac', { loginToken: issueLoginToken(shops.web, phone) })
  await owner.register(phone)
  await owner.signIn(phone)
  return owner
}

it('opens a company only for the number whose code was passed, and only one', async () => {
  const [phone, other] = ['13611110001', '13611110002']
  const [her, stranger] = [visitor(), visitor()]
  expect(await her.askForCode(ACCOUNTS.retailer.userName)).toBe(3)
  // The picture code is left out here, so the request is refused although the check value is
  // right.
  expect(await her.status('/getSmsByMv3.ac', { cellphone: phone, verifyCode: 'corvioap' })).toBe(0)
  expect(await her.askForCode(phone)).toBe(1)
  expect(await her.register(phone)).toBe(0)
  expect(await her.status('/validateSmsCode.ac', { smsCode: 'none' })).toBe(2)

  await stranger.askForCode(other)
  const code = codeFor(phone)
  // The right code from a visitor without a session fails, because a code counts only together
  // with the session that asked for it.
  expect(await visitor().status('/validateSmsCode.ac', code)).toBe(2)
  expect(await her.status('/validateSmsCode.ac', code)).toBe(1)
  // The proof is still in the session, but the code itself is used up.
  expect(await her.status('/validateSmsCode.ac', code)).toBe(2)
  // Her session has proven another number than the one she names, and the stranger has not passed
  // any code.
  expect([await her.register(other), await stranger.register(phone)]).toEqual([0, 0])

  const before = Object.keys(shops).length
  // The second call stands for a retry after a lost reply. Nobody has signed in yet, so it only
  // replaces the password and makes no second company.
  expect([await her.register(phone, 'first'), await her.register(phone)]).toEqual([1, 1])
  expect(Object.keys(shops)).toHaveLength(before + 1)
  // Signs in with "secret", the password of the retry, not with "first". After this sign-in the
  // account no longer counts as just made, so the next registration gets 3.
  expect(await visitor().signIn(phone)).toBe(1)
  expect(await her.register(phone, 'third')).toBe(3)
})

it('keeps a registered company over a restart, with its industry and no samples', async () => {
  await registered('13611110003')
  // Opens the same folder again under a new app, so what it knows of the company comes from disk.
  const owner = visitor(createStandIn(openShops(folder)))
  expect(await owner.signIn('13611110003')).toBe(1)
  expect(await owner.ask('/crmf/zel/merchantCertificate/getCertificateJSON.ac')).toMatchObject({
    object: { merchantVO: { industry: '生鲜果蔬', industryAttribute: '零售' } },
  })
})

it('answers every path in a shop without samples, and tells it nothing of another', async () => {
  const owner = await registered('13611110004')
  const faults = []
  for (const { path: address } of areas.flatMap((area) => area.endpoints ?? [])) {
    // Uses send and not ask, since some endpoints answer with HTML. Inputs are empty, so refusals
    // are expected; only status 500 or a foreign name is a fault.
    const response = await owner.send(address)
    const isLeak = /国华|晓芸|好邻居/.test(await response.text())
    if (response.status === 500 || isLeak) faults.push(address)
  }
  expect(faults).toEqual([])
})

it('sends the code for a withdrawal to the owner of the company that asks', async () => {
  const owner = await registered('13611110006')
  const cash = '/admin/inner/finance/cash'
  expect((await owner.ask(`${cash}/cashValidate.ac`)).object).toEqual({
    validateCellphone: '136****0006',
  })
  await owner.ask(`${cash}/getValidateSMS.ac`, { verifyCode: await owner.picture() })
  // Looks into every shop, so a code sent from the wrong company's database would show up as well.
  const sentTo = Object.values(shops).map((db) =>
    db.value(`SELECT phone FROM smsCodes WHERE purpose = '提现'`),
  )
  expect(sentTo.filter(Boolean)).toEqual(['13611110006'])
})

it('takes the carrier’s token once', async () => {
  const loginToken = issueLoginToken(shops.web, ACCOUNTS.owner.userName)
  const verify = () => visitor().ask('/loginTokenVerify.ac', { loginToken })
  // The number has an account already, so the reply says so and no proof for registration is
  // issued.
  expect((await verify()).object).toEqual({ phone: ACCOUNTS.owner.userName, hasRegister: true })
  expect((await verify()).statusCode).toBe(0)
})

it('sets a new password only after the code, and ends the sessions of the old one', async () => {
  const cellphone = '13611110005'
  const [old, her] = [await registered(cellphone), visitor()]
  // Another company has entered her number for one of its members.
  shops.web.update('staff', ACCOUNTS.salesperson.id, { cellphone })
  const askForCode = async (number: string, captcha?: string) =>
    her.status(`/rePassSMSByM.ac?captcha=${captcha ?? (await her.picture())}`, {
      cellphone: number,
    })
  const reset = () => her.ask('/resetPass.ac', { newPass: 'new' })

  // The picture is checked before the number: a wrong one gives 2, and an unknown number with a
  // right one gives 3.
  expect([await askForCode(cellphone, 'none'), await askForCode('13611119999')]).toEqual([2, 3])
  expect(await askForCode(cellphone)).toBe(1)
  // The session holds a proof by now, but one that is not passed.
  expect((await reset()).statusCode).toBe(0)
  expect(await her.status('/rePassValiSmsCode.ac', { cellphone, ...codeFor(cellphone) })).toBe(1)
  expect(await reset()).toMatchObject({ object: { userVO: { cellphone, registrantFlag: true } } })

  expect(await her.status('/admin/pubmenu/userAccResource.ac')).toBe(1)
  // The session from before the reset is gone, while hers, which the reset opened, still works.
  expect((await old.send('/admin/pubmenu/userAccResource.ac')).status).toBe(401)
  expect([await old.signIn(cellphone), await old.signIn(cellphone, 'new')]).toEqual([0, 1])
})

/*
 * Drives the request services through a stubbed `fetch`, so that sessions, replies, failures, the
 * cache and lost saves are checked as a caller meets them. A test queues one-time replies in the
 * order of the requests it expects, and whatever goes beyond them gets the default `{ statusCode:
 * 1 }`. Session and cache outlive a single test and are therefore cleared before each one. The
 * save tests follow a ticket: its key goes out with the save, and when the answer is lost the
 * service asks under that key what was booked.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { endSession } from '../appContext'
import { ServerConfig } from '../serverConfig'
import { getArrayParam, getFormParam } from './formBody'
import {
  accepted,
  diraServices,
  listOf,
  momentOf,
  onSessionRefused,
  pageOf,
  type RowsPage,
  type SaveTicket,
  settleTicket,
  unlessRefused,
} from '.'

const fetch = vi.fn<(address: string, init: RequestInit) => Promise<Response>>()
/**
 * The services must send complete addresses, as `URL` throws on a relative one without a base.
 */
const sentAddresses = () => fetch.mock.calls.map(([address]) => new URL(address))
const json = (body: unknown, init?: ResponseInit) => new Response(JSON.stringify(body), init)
const offline = () => Promise.reject(new TypeError('Failed to fetch'))

// The reset also drops one-time replies that an earlier test left unused. The default builds a new
// `Response` for each call, because a body can be read only once.
beforeEach(() => {
  fetch.mockReset().mockImplementation(async () => json({ statusCode: 1 }))
  vi.stubGlobal('fetch', fetch)
  ServerConfig.headerConfig = {}
  endSession()
})
// Fake timers left running would make later tests wait forever on real delays.
afterEach(() => vi.useRealTimers())

describe('the session', () => {
  it('is taken from our own servers and sent to nobody else', async () => {
    // The company id comes under two spellings with different values. The 7 expected below shows
    // that `tz_cid` wins.
    fetch.mockResolvedValueOnce(
      json({}, { headers: { zelsessionsid: 's', tz_cid: '7', 'tz-cid': '8' } }),
    )
    // This answers the request to the other host. Its session id must not replace the `s` from our
    // own server.
    fetch.mockResolvedValueOnce(json({}, { headers: { zelsessionsid: 'planted' } }))
    await diraServices.post('/admin/login.ac')
    await diraServices.fullPathHttpGet('https://maps.example/search')
    await diraServices.get('/admin/list.ac')

    // The login itself is skipped, since it went out before there was a session.
    const [, outside, own] = fetch.mock.calls.map(([, init]) => init.headers)
    expect(Object.keys(outside!)).toEqual(['tz-referer', 'tz-appversion'])
    expect(own).toMatchObject({ ZELSessionSID: 's', 'tz-cid': '7', 'tz-origin': location.href })
  })

  it('drops a reply that arrives after it has ended, with its headers', async () => {
    fetch.mockResolvedValueOnce(json({}, { headers: { zelsessionsid: 'old' } }))
    const late = diraServices.get('/admin/list.ac')
    // The request is already under way here, so its reply belongs to a session that no longer
    // exists.
    endSession()
    await expect(late).rejects.toMatchObject({ kind: 'dropped', reported: true })
    expect(ServerConfig.headerConfig).toEqual({})
  })
})

describe('a reply', () => {
  it('brings its ids in one form, and no other text as a number', async () => {
    // Written as raw text to keep the blanks around a colon and the nested quotes. A `tradeId` of
    // 19 digits is beyond the exact range of a number, and "007" would lose its zeros, so both
    // must stay text. `ordersSn` is no id by its name, and the id inside `text` is part of a
    // string.
    const body =
      '{"id":"7","pid":"0","goodsId" : "12","openId":"o1","tradeId":"4200001234567890123","storeId":"-1",' +
      '"codeId":"007","itemIds":["3","4"],"ordersSn":"9","text":"{\\"id\\":\\"5\\"}"}'
    fetch.mockResolvedValueOnce(new Response(body))
    expect(await diraServices.get('/admin/one.ac')).toEqual({
      id: 7,
      pid: 0,
      goodsId: 12,
      openId: 'o1',
      tradeId: '4200001234567890123',
      storeId: -1,
      codeId: '007',
      itemIds: [3, 4],
      ordersSn: '9',
      text: '{"id":"5"}',
    })
  })

  // Rows may come bare or under `object`. Whatever holds no list counts as empty, so callers need
  // no check of their own.
  it.each([
    [[{ id: 1 }], 1],
    [{}, 0],
    [null, 0],
    [{ statusCode: null }, 0],
    [{ statusCode: 1, object: [{ id: 1 }] }, 1],
  ])('that is %j has %i rows', async (body, rows) => {
    fetch.mockResolvedValueOnce(json(body))
    expect(listOf(await diraServices.get<{ id: number }[]>('/admin/list.ac'))).toHaveLength(rows)
  })

  // The second form names no page and must yield 1. In the third, `rows` is null, so `optionList`
  // takes its place, and `totalPage` that of `total`.
  it.each([
    { rows: [{ id: 1 }], page: 1, total: 3, records: 50 },
    { statusCode: 1, object: { rows: [{ id: 1 }], total: 3, records: 50 } },
    {
      statusCode: 1,
      rows: null,
      page: 1,
      object: { optionList: [{ id: 1 }], totalPage: 3, records: 50 },
    },
  ])('brings a page of a list as %j', async (body) => {
    fetch.mockResolvedValueOnce(json(body))
    const reply = await diraServices.get<RowsPage<{ id: number }>>('/admin/list.ac')
    expect(pageOf(unlessRefused(reply))).toEqual({
      rows: [{ id: 1 }],
      page: 1,
      total: 3,
      records: 50,
    })
  })
})

describe('failures', () => {
  // What counts is whether a caller can tell the cases apart: no answer, an unreadable one, a
  // failure with the server's own code and message, or a plain refusal.
  it.each([
    ['no network', offline, { kind: 'noReply', status: 0 }],
    ["a proxy's page", async () => new Response('<html>'), { kind: 'badReply' }],
    ['half a document', async () => new Response('{"statusCode":'), { kind: 'badReply' }],
    [
      'a failed reply',
      async () => json({ statusCode: 1404, content: '已修改' }, { status: 409 }),
      { kind: 'failed', statusCode: 1404, message: '已修改' },
    ],
    [
      'a no',
      async () => json({ statusCode: 0, content: '不行' }),
      { kind: 'refused', message: '不行' },
    ],
  ])('tells %s apart', async (_name, answer, failure) => {
    fetch.mockImplementation(answer)
    await expect(diraServices.post<never>('/a.ac').then(accepted)).rejects.toMatchObject(failure)
  })

  it.each(['get', 'post'] as const)('ends a %s when the time has run out', async (method) => {
    vi.useFakeTimers()
    // This promise never settles, so nothing but the time limit can end the request.
    fetch.mockReturnValue(new Promise(() => undefined))
    // The expectation is attached before the clock moves, or the rejection would have no handler
    // when it comes.
    const failure = expect(diraServices[method]('/a.ac')).rejects.toMatchObject({ kind: 'noReply' })
    await vi.advanceTimersByTimeAsync(ServerConfig.httpTimeout)
    await failure
  })
})

it('encodes lists and records in a form', () => {
  const optional: { absent?: string } = { absent: undefined }
  const form = { ids: [1, 2], rows: [{ name: 'a b' }], of: { on: true }, none: '', ...optional }
  // An undefined field is left out, while an empty text is sent. The two encoders differ only in
  // whether a list of records carries its index.
  const expected = 'ids[]=1&ids[]=2&rows[0][name]=a+b&of[on]=true&none='
  expect(decodeURI(getFormParam(form))).toBe(expected)
  expect(decodeURI(getArrayParam(form))).toBe(expected.replace('[0]', '[]'))
})

describe('the reply cache', () => {
  const { get, remove } = diraServices.httpCacheGet

  it('shares one request and hands out copies', async () => {
    // Both calls start before either is answered, so the second has to join the request that is
    // under way.
    const [first, second] = await Promise.all([get('/units.ac'), get('/units.ac')])
    expect(fetch).toHaveBeenCalledOnce()
    expect(first).toEqual(second)
    // With an object of its own, one caller can change the reply without the other seeing it.
    expect(first).not.toBe(second)
  })

  it.each([
    ['it was removed', async () => remove('/units.ac')],
    ['a sign-out', async () => endSession()],
    ['30 other lists', () => Promise.all([...Array(30).keys()].map((n) => get(`/${n}.ac`)))],
  ])('asks again after %s', async (_name, happen) => {
    // The address has a query, but `remove` gets the bare path and must still find it. The 30
    // other lists show that the cache is limited and lets go of older entries.
    await get('/units.ac?all=1')
    await happen()
    fetch.mockResolvedValueOnce(json({ fresh: true }))
    expect(await get('/units.ac?all=1')).toEqual({ fresh: true })
  })

  it.each([
    ['a failure', offline],
    ['a refusal', async () => json({ statusCode: 0 })],
  ])('does not keep %s', async (_name, answer) => {
    fetch.mockImplementationOnce(answer)
    await get('/units.ac').catch(() => undefined)
    // The default reply can only come from a second request, so the first answer was not kept.
    expect(await get('/units.ac')).toEqual({ statusCode: 1 })
  })
})

describe('a save whose answer is lost', () => {
  // `reply` is what the save itself would have answered, and `save` hands it on as if nothing had
  // been lost.
  const booked = () => json({ statusCode: 1, object: { booked: true, reply: { id: 5 } } })
  const notBooked = () => json({ statusCode: 1, object: { booked: false } })
  const saves = () => sentAddresses().filter(({ pathname }) => pathname.endsWith('/save.ac'))
  const save = () => diraServices.post('/save.ac', {}, { ticket })

  let ticket: SaveTicket
  beforeEach(() => {
    // The bare mocks return undefined, which counts as a no when the user is asked about sending
    // again.
    ticket = { pendingKey: undefined, confirmResend: vi.fn(), reportBookedEarlier: vi.fn() }
  })

  // None of these tells whether the save was booked, not even the one with status 200, which lacks
  // a `statusCode`. Each must lead to a question about the outcome.
  it.each([
    ['the network', offline],
    ['a gateway', async () => new Response('timed out', { status: 504 })],
    ['a gateway that says 200', async () => json({ message: 'upstream closed' })],
    ['a gateway with a code', async () => json({ statusCode: 504 }, { status: 504 })],
    ['a gateway that tires', async () => json({}, { status: 408 })],
  ])('by %s is answered with what was booked', async (_name, lose) => {
    fetch.mockImplementationOnce(lose).mockResolvedValueOnce(booked())
    expect(await save()).toEqual({ id: 5 })
    const [sent, asked] = sentAddresses()
    expect(asked!.searchParams.get('key')).toBe(sent!.searchParams.get('saveKey'))
  })

  it('goes out under a new key once it is known not to be booked', async () => {
    fetch.mockImplementationOnce(offline).mockResolvedValueOnce(notBooked())
    await expect(save()).rejects.toMatchObject({ kind: 'noReply' })
    await save()
    // Two different queries mean two different keys. Under the old one, the second try could be
    // taken for the first.
    expect(new Set(saves().map(({ search }) => search)).size).toBe(2)
  })

  it('closes the key of a record, and every copy of that record goes on under the same next one', async () => {
    const copies = [1, 2].map(() => ({ pendingKey: undefined, ownKey: 'own' }))
    // Two tickets for the same record, each with the callbacks and the same `ownKey`, as when the
    // record is open twice.
    const [tried, older] = copies.map((keys) => Object.assign(keys, { ...ticket, ...keys }))
    fetch.mockImplementationOnce(offline).mockResolvedValueOnce(notBooked())
    await expect(diraServices.post('/save.ac', {}, { ticket: tried })).rejects.toMatchObject({
      message: expect.stringContaining('没有成功'),
    })
    expect(sentAddresses().at(-1)?.search).not.toContain('keepOpen')

    // The older copy learns that its key is closed. It must arrive at the same next key as the
    // other, or both copies could be booked.
    fetch.mockResolvedValueOnce(json({ statusCode: 1, object: { booked: false, closed: true } }))
    await settleTicket(older!)
    expect(older?.ownKey).toBe(tried?.ownKey)
    expect(older?.ownKey).not.toBe('own')
  })

  it('is not sent again while nobody knows what became of it', async () => {
    fetch.mockImplementation(offline)
    await expect(save()).rejects.toMatchObject({ kind: 'unknownOutcome' })
    // With the outcome open, the second try must only ask again. Sending could book the same thing
    // twice, hence the single save counted below.
    await expect(save()).rejects.toMatchObject({ kind: 'unknownOutcome' })
    fetch.mockResolvedValueOnce(booked())
    expect(await save()).toEqual({ id: 5 })
    expect(saves()).toHaveLength(1)
    expect(ticket.reportBookedEarlier).toHaveBeenCalledOnce()
  })

  it('keeps its key while the session has ended, which is heard of', async () => {
    const hear = vi.fn()
    onSessionRefused(hear)
    // Stands for an earlier save without an answer. The 401 meets the question about it, so the
    // key has to survive until somebody is signed in again.
    ticket.pendingKey = 'sent'
    fetch.mockResolvedValueOnce(json({ statusCode: 0, content: '登录已失效' }, { status: 401 }))
    await expect(save()).rejects.toMatchObject({ message: '登录已失效' })
    expect(hear).toHaveBeenCalledOnce()
    fetch.mockResolvedValueOnce(booked())
    expect(await save()).toEqual({ id: 5 })
  })

  it.each([
    ['nothing', {}, true],
    ['the amount', { amount: 200 }, false],
    ['a barcode', { barCode: '1234567890999' }, false],
    ['a time of the same day', { endTime: 1767229200000 }, false],
  ])('stands for a form in which %s has changed since', async (_what, change, stands) => {
    const form = { amount: 100, barCode: '1234567890123', endTime: 1767225600000 }
    // Both change with each call, as does the clock, without the user having entered anything. The
    // version goes from 3 to 4 inside `entered` and must be passed over there, while the balance
    // is sent but left out of `entered`.
    let [optimisticLockVersion, balance] = [3, 500]
    function save(changed = {}) {
      const times = { createTime: momentOf(ticket), optimisticLockVersion: optimisticLockVersion++ }
      const entered = { ...form, ...times, ...changed }
      return diraServices.post('/save.ac', { ...entered, balance: balance-- }, { ticket, entered })
    }
    // Only the date is faked, so real timers still run while the saves are awaited.
    vi.useFakeTimers({ toFake: ['Date'] })
    // The user declines to send the changed form, so a change that is noticed makes the save fail.
    // The changed `endTime` is just one hour later, which a comparison by day would miss.
    ticket.confirmChanged = async () => false
    fetch.mockImplementation(offline)
    await expect(save()).rejects.toMatchObject({ kind: 'unknownOutcome' })
    vi.advanceTimersByTime(60_000)
    fetch.mockImplementation(async () => booked())
    const isKnown = await save(change).then(
      () => true,
      () => false,
    )
    // Whether the form stands or not, the save has gone out just once.
    expect([isKnown, saves().length]).toEqual([stands, 1])
  })

  it('goes out again under a new key for what was changed, where the user wants that', async () => {
    ticket.pendingKey = 'sent'
    ticket.confirmChanged = async () => true
    // Answers the question about the old key. The new save then gets the default reply, which is
    // why `{ statusCode: 1 }` is expected and not the booked id.
    fetch.mockResolvedValueOnce(booked())
    expect(await save()).toEqual({ statusCode: 1 })
    expect(saves()[0]?.searchParams.get('saveKey')).not.toBe('sent')
  })

  it('keeps its key until the user has read that it was booked', async () => {
    ticket.pendingKey = 'sent'
    let keyWhileShown: string | undefined
    // Notes the key at the moment of the message. If it were gone by then, closing the app at that
    // point would lose track of the booked save.
    ticket.reportBookedEarlier = async () => void (keyWhileShown = ticket.pendingKey)
    fetch.mockResolvedValueOnce(booked())
    await save()
    expect([keyWhileShown, ticket.pendingKey]).toEqual(['sent', undefined])
  })

  it('stays at home when its key cannot be kept and the user says no', async () => {
    // The no must come before anything is sent and leave no pending key, or the next try would ask
    // about a save that never went out.
    ticket.confirmSend = async () => false
    await expect(save()).rejects.toMatchObject({ kind: 'dropped' })
    expect([saves(), ticket.pendingKey]).toEqual([[], undefined])
  })

  it('is left to the user where the server knows no save keys', async () => {
    fetch.mockImplementationOnce(offline)
    // Only the question about the outcome gets a 404. Saves are answered normally, so the count
    // below depends on the user's choice alone.
    fetch.mockImplementation(async (address) =>
      json({ statusCode: 1 }, { status: /outcome/.test(address) ? 404 : 200 }),
    )
    await expect(save()).rejects.toMatchObject({ kind: 'unknownOutcome' })
    await expect(save()).rejects.toMatchObject({ kind: 'dropped' })
    expect(saves()).toHaveLength(1)
    vi.mocked(ticket.confirmResend).mockResolvedValue(true)
    await save()
    expect(saves()).toHaveLength(2)
  })
})

describe('a stream of events', () => {
  // In pieces of 4 bytes the first Chinese character, at bytes 6 to 8 counted from 0, is cut after
  // byte 7. Decoding each piece by itself would garble it.
  const bytes = new TextEncoder().encode('data: 一二\n\ndata: 三\n\n')
  const sendPieces = (size: number) =>
    fetch.mockImplementation(async () => {
      // A new stream for each call, as it can be read only once.
      const stream = new ReadableStream<Uint8Array>({
        start(controller) {
          for (let at = 0; at < bytes.length; at += size) {
            controller.enqueue(bytes.slice(at, at + size))
          }
          controller.close()
        },
      })
      return new Response(stream)
    })

  async function hear(texts: string[] = []) {
    // A failure can come from opening the stream or from reading it, and awaiting `hear` catches
    // both.
    for await (const text of await diraServices.fullPathEventStream('https://x.example/a', {})) {
      texts.push(text)
    }
    return texts
  }

  it('gives each event whole, even where a character is cut', async () => {
    sendPieces(4)
    expect(await hear()).toEqual(['一二', '三'])
  })

  it('fails when it is refused, and when it falls silent', async () => {
    fetch.mockResolvedValueOnce(new Response('', { status: 500 }))
    await expect(hear()).rejects.toMatchObject({ kind: 'failed', status: 500 })

    vi.useFakeTimers()
    // Like the real `fetch`, this one rejects when its signal is aborted. The plain error must
    // still reach the caller as `noReply`.
    fetch.mockImplementationOnce(
      (_address, { signal }) =>
        new Promise((_, reject) => signal?.addEventListener('abort', () => reject(new Error()))),
    )
    const silent = expect(hear()).rejects.toMatchObject({ kind: 'noReply' })
    await vi.advanceTimersByTimeAsync(60_000)
    await silent
  })
})

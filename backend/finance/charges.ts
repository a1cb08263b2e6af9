/*
 * Serves charges, which move money into or out of one account, and transfers between two accounts,
 * with the pictures attached to either. A request is turned into a document by chargeOf or
 * transferOf; booking adds it, and an update puts it in place of the stored one. The stored
 * document is passed along on updates, because the checks on accounts and items depend on what it
 * already uses.
 */
import type { ChargeCorrection } from '@/features/finance/types'
import { checkMayChange, within } from '../books/scope'
import { add, checkAmount } from '../books/amounts'
import { bookDocument, readAsked, readDocument, replaceDocument } from '../books/documents'
import { transferDocument } from '../books/money'
import type { DocumentKind, NewDocument, StoredDocument } from '../books/types'
import { findPicture } from '../files/pictures'
import { type Call, endpoint } from '../frame/area'
import type { Database } from '../frame/database'
import { readTime } from '../frame/days'
import { checkLockVersion, ok, refuse } from '../frame/replies'
import { usableItemId } from '../ledger/saveMoney'

const MOST_PICTURES = { charge: 2, accountTransfer: 9 }
type Kind = keyof typeof MOST_PICTURES & DocumentKind

/** A correction may keep an account that has been disabled since. */
export function usableAccountId(
  db: Database,
  id: number | undefined,
  stored?: StoredDocument,
): number {
  const status = db.value<number>('SELECT status FROM accounts WHERE id = ?', id)
  const isKept = stored?.payments.some(({ accountId }) => accountId === id)
  // A missing id or 0 is refused whatever the status. For a new booking isKept is undefined, so
  // only status 1 will do.
  return id && (status === 1 || isKept) ? id : refuse('结算账户不可用，请重新选择')
}

function detailsOf({ input }: Call) {
  const businessTime = readTime(input, 'createTime') ?? refuse('业务日期不正确')
  return { businessTime, remark: input.text('remark') }
}

function chargeOf(call: Call, stored?: StoredDocument): NewDocument {
  const { db, input } = call
  // A field left out counts as 0, so a request may send just one of the two.
  const amountIn = (field: keyof ChargeCorrection) => checkAmount(db, input.number(field) ?? 0)
  const [inAmount, outAmount] = [amountIn('inAmount'), amountIn('outAmount')]
  // Income counts up and expense down: 30 in outAmount alone gives −30. Two equal sums cancel to
  // 0, which the next line refuses.
  const amount = add(inAmount, -outAmount)
  if (inAmount < 0 || outAmount < 0 || !amount) refuse('金额不允许小于等于0')
  return {
    ...detailsOf(call),
    kind: 'charge',
    accountItemId:
      usableItemId(db, input.number('businessItem'), stored) ??
      refuse('账目类型不可用，请重新选择'),
    payments: [{ accountId: usableAccountId(db, input.number('accountId'), stored), amount }],
  }
}

function transferOf(call: Call, stored?: StoredDocument): NewDocument {
  const { db, input } = call
  const fromId = usableAccountId(db, input.number('fromAccountId'), stored)
  const toId = usableAccountId(db, input.number('toAccountId'), stored)
  if (fromId === toId) refuse('相同账户不可转账')
  const amount = checkAmount(db, input.requiredNumber('amount'))
  if (amount <= 0) refuse('金额不允许小于等于0')
  // The details are spread last, so the time and remark of the request win over any that
  // transferDocument sets.
  return { ...transferDocument(fromId, toId, amount), ...detailsOf(call) }
}

function book({ db, user }: Call, document: NewDocument) {
  return ok({ businessSn: readDocument(db, bookDocument(db, document, user)).ordersSn })
}

const named = ({ db, input, user }: Call, kind: Kind) =>
  readAsked({ db, user }, input.text('businessSn'), kind)

/**
 * Callers that write take the id from here, so that checkMayChange runs before they touch the
 * document's pictures.
 */
function idToChange(call: Call, kind: Kind): number {
  const stored = named(call, kind)
  checkMayChange(call.user, stored)
  return stored.id
}

function picturesOf(call: Call, kind: Kind) {
  // Both ids go out, as a charge's picture is removed by the id of the link and a transfer's by
  // imgId. Sorting by link id keeps the order of attaching.
  const sql = `
    SELECT documentImages.id, imgId, url FROM documentImages JOIN pictures ON pictures.id = imgId
    WHERE documentId = ? ORDER BY documentImages.id`
  return call.db.all(sql, named(call, kind).id)
}

function attachPictures(call: Call, kind: Kind) {
  const { db, input } = call
  const id = idToChange(call, kind)
  // An empty text still splits into one part, which becomes 0. No picture has that id, so the
  // request is refused.
  for (const imgId of input.text('imgIds').split(',').map(Number)) {
    if (!findPicture(db, imgId)) refuse('图片不存在')
    db.run('INSERT OR IGNORE INTO documentImages (documentId, imgId) VALUES (?, ?)', id, imgId)
  }
  const most = MOST_PICTURES[kind]
  // The count is taken after the inserts, so pictures attached earlier count too. A charge passes
  // with two pictures and is refused with three.
  return picturesOf(call, kind).length > most ? refuse(`上传图片数量已达到${most}张`) : ok()
}

const RECORD = '/admin/inner/finance/banlance/record'
const [VIEW, EDIT] = ['financeManView', 'financeManChargeEdit'] as const

export const chargeEndpoints = [
  endpoint(`${RECORD}/charge.ac`, EDIT, (call) => book(call, chargeOf(call))),
  endpoint(`${RECORD}/updateCharge.ac`, EDIT, (call) => {
    const stored = named(call, 'charge')
    // Compared before anything is replaced, so that a correction based on an outdated reading can
    // be refused.
    checkLockVersion(stored.optimisticLockVersion, call.input.number('optimisticLockVersion'))
    replaceDocument(call.db, stored, chargeOf(call, stored), call.user)
    return ok()
  }),
  endpoint(`${RECORD}/images/accountRecordCompanyImageGet.ac`, VIEW, (call) => ({
    rows: picturesOf(call, 'charge'),
  })),
  endpoint(`${RECORD}/images/accountRecordCompanyImageUpload.ac`, EDIT, (call) =>
    attachPictures(call, 'charge'),
  ),
  endpoint(`${RECORD}/images/accountRecordCompanyImageDelete.ac`, EDIT, ({ db, input, user }) => {
    // The request names only the link, not its document, so the query itself holds the user's
    // scope for editing. A link outside it, or on a transfer, matches no row, and the answer is
    // still ok.
    const sql = `
      DELETE FROM documentImages
      WHERE id = ? AND documentId IN (
        SELECT id FROM documents WHERE kind = 'charge' AND ${within(user.scope.edit)})`
    db.run(sql, input.requiredNumber('albumId'))
    return ok()
  }),

  endpoint(`${RECORD}/accountTransfer.ac`, EDIT, (call) => book(call, transferOf(call))),
  endpoint(`${RECORD}/updateAccountTransfer.ac`, EDIT, (call) => {
    const stored = named(call, 'accountTransfer')
    replaceDocument(call.db, stored, transferOf(call, stored), call.user)
    return ok()
  }),
  endpoint(`${RECORD}/images/accountTransferImage.ac`, VIEW, (call) =>
    ok(picturesOf(call, 'accountTransfer')),
  ),
  endpoint(`${RECORD}/images/uploadAccountTransferImage.ac`, EDIT, (call) =>
    attachPictures(call, 'accountTransfer'),
  ),
  endpoint(`${RECORD}/images/deleteAccountTransferImage.ac`, EDIT, (call) => {
    // The picture's id alone would also match links from other documents, so the document is part
    // of the condition.
    const sql = 'DELETE FROM documentImages WHERE documentId = ? AND imgId = ?'
    call.db.run(sql, idToChange(call, 'accountTransfer'), call.input.requiredNumber('imgId'))
    return ok()
  }),
]

/*
 * Books and corrects charges and transfers, and keeps the pictures of both. Booking and correcting
 * pass the pending request through `changingBalances` before `accepted` looks at the reply. The
 * two picture stores offer the same three operations over different endpoints, each bound to one
 * `businessSn`. A new record must therefore be booked first, as its reply brings that number.
 */
import { changingBalances } from '@/domain/ledger/staleMarks'
import {
  accepted,
  diraServices,
  type Envelope,
  givenFields,
  objectOf,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { toAttachedPicture } from '@/foundation/services/attachments/rows'
import type { StoredPictures } from '@/foundation/services/attachments/types'
import type { TransferForm } from './rules/entries'
import type { ChargeCorrection, ChargePicture, ChargeRequest } from './types'

type Booked = Envelope<{ businessSn: string }>

/**
 * Takes the request as a promise, not its reply, because `changingBalances` wraps the whole call.
 * A missing or null number comes out as undefined, which `finishBooking` can handle.
 */
const numberOf = async (request: Promise<Sent<Booked>>) =>
  accepted(await changingBalances(request))?.businessSn ?? undefined

/** Gives the new charge's number. */
export const bookCharge = (charge: ChargeRequest, ticket: SaveTicket) =>
  numberOf(
    diraServices.post<Booked>('/admin/inner/finance/banlance/record/charge.ac', charge, { ticket }),
  )

/**
 * Nothing is given back, since the caller already has the record's number; a caller that awaits
 * this learns of a failure by the rejection.
 */
export async function updateCharge(charge: ChargeCorrection, ticket: SaveTicket) {
  const path = '/admin/inner/finance/banlance/record/updateCharge.ac'
  accepted(await changingBalances(diraServices.post<Envelope>(path, charge, { ticket })))
}

/**
 * `balance` is among the fields handed to `givenFields` but is left out of `entered`. Two sends
 * that differ in the balance alone thus carry the same `entered`.
 */
function sendTransfer<Reply>(path: string, form: TransferForm, ticket: SaveTicket) {
  const { balance, ...entered } = form
  return diraServices.postEncode<Reply>(path, givenFields(form), { ticket, entered })
}

/** Gives the new transfer's number. */
export const bookTransfer = (form: TransferForm, ticket: SaveTicket) =>
  numberOf(
    sendTransfer<Booked>('/admin/inner/finance/banlance/record/accountTransfer.ac', form, ticket),
  )

/**
 * The number travels inside the form, which lets `sendTransfer` serve a new transfer and a
 * correction alike.
 */
export async function updateTransfer(
  form: TransferForm & { businessSn: string },
  ticket: SaveTicket,
) {
  const path = '/admin/inner/finance/banlance/record/updateAccountTransfer.ac'
  accepted(await changingBalances(sendTransfer<Envelope>(path, form, ticket)))
}

/**
 * The ids go as one text, so 7 and 9 become "7,9", while the record's number goes into the
 * parameters.
 */
async function attachPictures(path: string, businessSn: string, imgIds: number[]) {
  const form = { imgIds: imgIds.join(',') }
  const reply = await diraServices.postEncode<Envelope>(path, form, { params: { businessSn } })
  accepted(reply, '上传图片失败！')
}

/**
 * Keeps the row's own `id` beside the picture, because removing a charge's picture needs it. A
 * missing list gives an empty one.
 */
const picturesOf = (sent?: Sent<ChargePicture>[] | null) =>
  (sent ?? []).map((row) => ({ id: row.id ?? undefined, ...toAttachedPicture(row) }))

export function chargePictures(businessSn: string): StoredPictures {
  async function list() {
    const reply = await diraServices.post<{ rows: ChargePicture[] }>(
      '/admin/inner/finance/banlance/record/images/accountRecordCompanyImageGet.ac',
      undefined,
      { params: { businessSn } },
    )
    // This endpoint puts its rows at the top of the reply, whereas the one for transfers has them
    // inside the envelope's object.
    return picturesOf(unlessRefused(reply).rows)
  }
  return {
    list,
    attach: (imgIds) =>
      attachPictures(
        '/admin/inner/finance/banlance/record/images/accountRecordCompanyImageUpload.ac',
        businessSn,
        imgIds,
      ),
    // Callers name a picture by `imgId`, but this endpoint deletes by the row's `id`. The list is
    // read afresh to translate one into the other: for a row with `id` 31 and `imgId` 7,
    // `remove(7)` sends `albumId` 31. A picture that is no longer listed ends the call without a
    // request.
    async remove(imgId) {
      const albumId = (await list()).find((picture) => picture.imgId === imgId)?.id
      if (albumId === undefined) return
      const path = '/admin/inner/finance/banlance/record/images/accountRecordCompanyImageDelete.ac'
      accepted(await diraServices.post<Envelope>(path, undefined, { params: { albumId } }))
    },
  }
}

export function transferPictures(businessSn: string): StoredPictures {
  const params = { businessSn }
  return {
    async list() {
      const path = '/admin/inner/finance/banlance/record/images/accountTransferImage.ac'
      const reply = await diraServices.post<Envelope<ChargePicture[]>>(path, undefined, { params })
      return picturesOf(objectOf(reply))
    },
    attach: (imgIds) =>
      attachPictures(
        '/admin/inner/finance/banlance/record/images/uploadAccountTransferImage.ac',
        businessSn,
        imgIds,
      ),
    // Here `imgId` and the transfer's number are enough, so no list is read first.
    async remove(imgId) {
      const path = '/admin/inner/finance/banlance/record/images/deleteAccountTransferImage.ac'
      accepted(await diraServices.postEncode<Envelope>(path, { imgId }, { params }))
    },
  }
}

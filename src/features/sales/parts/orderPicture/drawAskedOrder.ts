/*
 * Answers a request for an order's picture. The awaited message is checked, the component is drawn
 * unseen and turned into a JPEG, and its base64 text goes into the reply. A message of another
 * shape gets the same empty answer as a failed drawing.
 */
import { isRecord } from '@/foundation/core/keyValueStore'
import { drawUnseen, renderHtmlToCanvas } from '@/foundation/services/pictures/snapshot'
import { INVOICE_IMAGE, INVOICE_REQUEST, type InvoiceRequest } from './message'
import OrderPicture from './OrderPicture.vue'

const QUALITY = 0.9

/**
 * Checks the type and that the payload is a record, not the payload's own fields.
 */
const isRequest = (data: unknown): data is InvoiceRequest =>
  isRecord(data) && data.type === INVOICE_REQUEST && isRecord(data.payload)

async function draw({ payload }: InvoiceRequest): Promise<string> {
  const picture = await drawUnseen(OrderPicture, { payload }, async (element) =>
    (await renderHtmlToCanvas(element)).toDataURL('image/jpeg', QUALITY),
  )
  // Cuts the header up to the first comma: `data:image/jpeg;base64,AAAA` becomes `AAAA`.
  return picture.replace(/^data:[^,]*,/, '')
}

/** The answer holds the picture as base64 text, or nothing when it could not be drawn. */
export async function drawAskedOrder(asked: Promise<unknown>) {
  const request = await asked
  const data = isRequest(request) ? await draw(request).catch(() => '') : ''
  return { type: INVOICE_IMAGE, data }
}

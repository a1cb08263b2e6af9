import { paintPaper } from '@/foundation/widgets/paper/paintPaper'
import { getPrintData } from '../source/printData'
import type { PrintJob } from '../types'

/** The preview of one document as a picture. It needs no printer, and counts no print. */
export async function paperPicture(job: PrintJob & { sn: string }): Promise<string> {
  const data = await getPrintData(job.sn, job)
  if (!data) throw new Error(`no preview of ${job.orderType}`)
  return paintPaper(data.elements)
}

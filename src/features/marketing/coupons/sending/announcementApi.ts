import {
  accepted,
  diraServices,
  type Envelope,
  type SaveTicket,
  ifAccepted,
  unlessFailed,
} from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type { PushEvent, SendTarget } from '../types'

const SMS = '/push/mss/sms/zel'

const ask = <Payload>(path: string) =>
  diraServices.fullPathPostEncode<Envelope<Payload>>(
    `${ServerConfig.cloudServer}${path}`,
    undefined,
    {
      ignoreError: true,
    },
  )

/**
 * How many text messages the company has paid for and not yet sent: none without an account. It is
 * unknown only where nobody could be asked.
 */
export async function getRemainingSms(): Promise<number | undefined> {
  const reply = await unlessFailed(ask<{ remainTimes: number }>(`${SMS}/getSmsAccountInfo.ac`))
  return reply && (reply.object?.remainTimes ?? 0)
}

export interface SmsTemplate {
  templateId: number
  templateContent: string
}

/** The company's template of that name, if it has one. */
export async function getSmsTemplate(name: string): Promise<SmsTemplate | undefined> {
  const reply = await ask<(SmsTemplate & { name: string })[]>(`${SMS}/checkAndGetUserTemplate.ac`)
  const { templateId, templateContent } =
    ifAccepted(reply)?.find((template) => template.name === name) ?? {}
  return templateId ? { templateId, templateContent: templateContent ?? '' } : undefined
}

export interface SmsJob {
  templateId: number
  clientArr: SendTarget[]
  variablesMap: { discountRule: string; endDay?: string; shopUrl: string }
}

/** Gives what the service says to it. */
export async function sendSmBatchWithVariable(
  { templateId, ...job }: SmsJob,
  ticket: SaveTicket,
): Promise<string> {
  const reply = await diraServices.fullPathHttpPost<Envelope>(
    `${ServerConfig.cloudServer}${SMS}/sendSmBatchWithVariable.ac`,
    job,
    {
      params: { templateId },
      ticket,
      // Whoever sends tells what became of it, as the coupons may have been given already.
      ignoreError: true,
      headers: { 'Content-Type': 'application/json; charset=UTF-8' },
    },
  )
  accepted(reply)
  return reply.content ?? ''
}

export async function saveOrUpdatePushEvent(event: PushEvent, ticket: SaveTicket): Promise<void> {
  accepted(
    await diraServices.fullPathHttpPost<Envelope>(
      `${ServerConfig.cloudServer}/push/wechat/zel/componentPushEventRecord/saveOrUpdatePushEvent.ac`,
      event,
      { ticket, ignoreError: true },
    ),
  )
}

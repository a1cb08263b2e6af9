/*
 * Asks the cloud server about the shop's standing at the waybill network and about what a single
 * carrier offers there. Requests go through `ask`, which posts to a full address under
 * `cloudServer`; a carrier's `cpCode` travels in the query string, not in the form. A reply
 * without an `object` reads as not authorised, as no link or as no templates.
 */
import {
  diraServices,
  type Envelope,
  type FormFields,
  ifAccepted,
  StatusCode,
  withQuery,
} from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'

// The shop's account at the waybill network, which the maker's cloud speaks to.

const ask = <Payload>(path: string, form?: FormFields) =>
  diraServices.fullPathPostEncode<Envelope<Payload>>(
    `${ServerConfig.cloudServer}/ths/zel/${path}`,
    form,
  )

const FULLY_AUTHORISED = 2

/** An account that is authorised in part cannot issue waybills. */
export const isCainiaoAuthorised = async () =>
  (await ask<{ accredit: number }>('cainiao/isSign.ac')).object?.accredit === FULLY_AUTHORISED

export const getAuthorisationLink = async () =>
  (await ask<string>('cainiao/createOauthUrl.ac', { sys: 'nor', deliveryId: 0 })).object

/** Tells whether it was done. */
export const resetCainiaoAuth = async () =>
  (await ask('cainiao/resetCainiaoAuth.ac')).statusCode === StatusCode.success

export interface StandardTemplate {
  standardTemplateUrl: string
  standardTemplateName: string
}

export async function getStandardTemplates(cpCode: string) {
  const path = withQuery('logisticOrderOnline/getConvenientTemplateUrl.ac', { cpCode })
  const { object } = await ask<{ standardTemplateDOs: StandardTemplate[] }[]>(path)
  // Only the first entry of the reply is read; without one the list is empty.
  const templates = object?.[0]?.standardTemplateDOs ?? []
  // Filters and maps in one pass: a template without a url is dropped, since the url is what a
  // company stores and is matched by.
  return templates.flatMap(({ standardTemplateUrl, standardTemplateName }) =>
    standardTemplateUrl
      ? { standardTemplateUrl, standardTemplateName: standardTemplateName ?? '' }
      : [],
  )
}

type ShippingAddress = Record<'province' | 'city' | 'district' | 'town' | 'detail', string>

interface Subscriptions {
  waybillApplySubscriptionCols: { branchAccountCols: { shippAddressCols: ShippingAddress[] }[] }[]
}

/**
 * A missing town takes its comma with it, so four parts give `a,b,c,d`. Any other missing part
 * leaves its comma behind: without a city it is `a,,c,d`.
 */
const addressText = ({ province, city, district, town, detail }: Sent<ShippingAddress>) =>
  [province, city, district, ...(town ? [town] : []), detail].join(',')

/** The addresses from which the shop has signed up with this carrier. */
export async function getShippingAddresses(cpCode: string): Promise<string[]> {
  // Subscriptions, their branches and their addresses are flattened into one list; an absent level
  // adds nothing to it.
  const path = withQuery('deliveryCompanyInfo/subscriptionQuery.ac', { cpCode })
  return (ifAccepted(await ask<Subscriptions>(path))?.waybillApplySubscriptionCols ?? [])
    .flatMap(({ branchAccountCols }) => branchAccountCols ?? [])
    .flatMap(({ shippAddressCols }) => shippAddressCols ?? [])
    .map(addressText)
}

import { setting } from '@/domain/company/settings'
import { checkAccessByClientName } from '@/features/clients/searchApi'
import { getUserAccResource, RIGHT_REFUSED } from '@/foundation/core/appContext'
import { isRefused, isRequestFailure, RequestError } from '@/foundation/core/http'
import { reportFailure, showAlert } from '@/foundation/platform'
import type { SaleClient } from '../types'
import { ANONYMOUS_CLIENT } from './clientFacts'

function whyNoNewClient(): string | undefined {
  if (!getUserAccResource('clientAdd')) return RIGHT_REFUSED
  if (setting('orderAllowAddCustomer')) return undefined
  return '当前系统配置未开启“开单时允许新增客户”，请联系管理员。'
}

/** One who gets her record when the order is saved. */
export function newClient(name: string): SaleClient {
  const objection = whyNoNewClient()
  if (objection) throw new RequestError('refused', { message: objection })
  return { val: 0, text: name }
}

/** Tells why nobody of a name can be the order's client. */
export async function reportRefusedName(error: unknown): Promise<void> {
  if (!isRequestFailure(error) || error.reported) return reportFailure(error)
  error.reported = true
  await showAlert(isRefused(error) ? error.message : '查找客户错误')
}

/** The client whom an order starts with when only a name was noted. She may be on file by now. */
export async function clientByName(name: string): Promise<SaleClient> {
  try {
    // Without an answer she keeps her name, by which the save finds her.
    const onFile = await checkAccessByClientName(name).catch((error: unknown) => {
      if (!isRequestFailure(error) || isRefused(error)) throw error
      reportFailure(error)
    })
    return onFile ?? newClient(name)
  } catch (error) {
    await reportRefusedName(error)
    return ANONYMOUS_CLIENT
  }
}

import type { Page } from '@playwright/test'
import { passwordDigest, standInPasswordForm } from '@/foundation/core/password'
import { ACCOUNTS } from '../../backend/session/accounts'

const { password } = ACCOUNTS.owner
const digest = passwordDigest(password)

/** Hears of each address that would let its readers sign in. Addresses end in logs and histories. */
export function watchAddresses(page: Page, report: (fault: string) => void): void {
  const secrets = new Set([password, digest, standInPasswordForm(digest)])
  page.on('request', (request) => {
    const { zelsessionsid: session } = request.headers()
    if (session) secrets.add(session)
    const isTold = [...secrets].some((secret) => request.url().includes(secret))
    if (isTold) report(`A session or password stands in ${request.url()}`)
  })
}

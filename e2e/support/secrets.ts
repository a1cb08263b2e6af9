import { passwordDigest, standInPasswordForm } from '@/foundation/core/password'
import { ACCOUNTS } from '../../backend/session/accounts'

const { password } = ACCOUNTS.owner
const digest = passwordDigest(password)

/** Names an address that would let its readers sign in. Addresses end in logs and histories. */
export function newLeakCheck() {
  const secrets = new Set([password, digest, standInPasswordForm(digest)])
  return (url: string, session?: string | null): string[] => {
    if (session) secrets.add(session)
    const isTold = [...secrets].some((secret) => url.includes(secret))
    return isTold ? [`A session or password stands in ${url}`] : []
  }
}

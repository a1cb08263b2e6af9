import { getAccounts, getAllAccounts } from '@/domain/accounts/api'

/** A disabled account is missing from the user's own, whichever store it belongs to. */
export async function isOfOtherStore(accountId?: number | null): Promise<boolean> {
  const [ownAccounts, allAccounts] = await Promise.all([getAccounts(), getAllAccounts()])
  const isIt = ({ id }: { id: number }) => id === accountId
  return allAccounts.find(isIt)?.status === 1 && !ownAccounts.some(isIt)
}

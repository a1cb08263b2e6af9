import type { ImUserRecord } from '../settingsTypes'

type Accounts = NonNullable<ImUserRecord['timUserList']>

export const boundUserIds = (accounts: Accounts) =>
  accounts.filter(({ status }) => Number(status) === 1).map(({ tzUserId }) => Number(tzUserId))

/** Whoever is no longer marked stays with status 0, which unbinds her. New ones come last. */
export function withBoundUsers(accounts: Accounts, marked: readonly number[]): Accounts {
  const known = accounts.map((account) => ({
    ...account,
    status: marked.includes(Number(account.tzUserId)) ? 1 : 0,
  }))
  const isNew = (id: number) => !accounts.some(({ tzUserId }) => Number(tzUserId) === id)
  return [...known, ...marked.filter(isNew).map((tzUserId) => ({ tzUserId, status: 1 }))]
}

/** The link that WeCom gives for its customer service. */
export const isServiceLink = (link: string) => /^https:\/\/[\w.-]+\/\S+$/.test(link.trim())

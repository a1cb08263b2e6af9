import { type ShopName, shopsIn, type Shops } from '../frame/area'
import { isPassword } from './passwords'
import { hasSession } from './sessions'
import { findStaff } from './staff'

/** The demonstration shop has a server of its own. */
const companiesOf = (shops: Shops) => shopsIn(shops).filter(({ shop }) => shop !== 'experience')

/** Whoever signs in under this name or number, in any company. */
export function accountsNamed(shops: Shops, signInName: string) {
  return companiesOf(shops).flatMap(({ shop, db }) => {
    const staff = findStaff(db, signInName)
    return staff ? [{ shop, db, staff }] : []
  })
}

/** Two companies may have given the same account name. Then the password tells them apart. */
export function shopOfSignIn(shops: Shops, signInName: string, password: string): ShopName {
  const [only, ...others] = accountsNamed(shops, signInName)
  if (!only || others.length === 0) return only?.shop ?? 'web'
  const own = [only, ...others].find(({ staff }) => isPassword(password, staff.passwordHash))
  return own?.shop ?? 'web'
}

export function shopOfSession(shops: Shops, token: string): ShopName {
  return companiesOf(shops).find(({ db }) => hasSession(db, token))?.shop ?? 'web'
}

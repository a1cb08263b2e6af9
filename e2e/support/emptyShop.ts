/*
 * Founds a shop with sample data but its own company and owner's user name, so that a test can
 * sign in to it with `EMPTY_SHOP`.
 */
import { ACCOUNTS } from '../../backend/session/accounts'
import { sampleFounding } from '../../backend/session/seed'
import { foundShop } from '../../backend/shops'
import type { App } from './app'

export const EMPTY_SHOP = { userName: '13800000088', password: ACCOUNTS.owner.password }

/** A shop that was registered a moment ago, whose owner has been welcomed. */
export function openEmptyShop({ shops }: App) {
  const founding = sampleFounding('web')
  const company = { ...founding.company, id: 5001, comName: '小满杂货' }
  foundShop(shops, {
    ...founding,
    company,
    owner: { ...founding.owner, userName: EMPTY_SHOP.userName },
  })
  // The key carries the company id set above, so 5001 must change in both places.
  shops.company5001?.run('INSERT INTO welcomedStaff (userId) VALUES (?)', founding.owner.id)
}

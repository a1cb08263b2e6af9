import { passwordDigest, standInPasswordForm } from '@/foundation/core/password'
import type { SeedOptions } from '../frame/area'
import type { Database } from '../frame/database'
import { ACCOUNTS, VISITOR } from './accounts'
import { hashPassword } from './passwords'
import { SALESPERSON_RIGHTS } from './rights'
import { ALL_RIGHTS } from '@/foundation/core/constants/rights'

const createTime = Date.parse('2024-03-18T09:30:00+08:00')

const OWNER_SHORTCUTS = '20,21,30,31,1,3,10,11,15,16,63,64,70'
/** She may not open the last of them. */
const SALESPERSON_SHORTCUTS = '20,21,30,1,64'

interface Person {
  id: number
  userName: string
  name: string
  password?: string
}

function hire(db: Database, { password, ...person }: Person, isOwner: boolean): void {
  db.insert('staff', {
    ...person,
    passwordHash: password && hashPassword(standInPasswordForm(passwordDigest(password))),
    rights: JSON.stringify(isOwner ? ALL_RIGHTS : SALESPERSON_RIGHTS),
    registrantFlag: isOwner,
    mobileHomeCfg: isOwner ? OWNER_SHORTCUTS : SALESPERSON_SHORTCUTS,
    createTime,
  })
  db.insert('userConfig', {
    userId: person.id,
    configKey: 'isShowNewHomePage',
    configValue: '1',
  })
}

export function seedCompany(db: Database, { isExperience }: SeedOptions): void {
  const company = isExperience
    ? { id: 9001, comName: 'Corvio体验店' }
    : { id: 1001, comName: '国华百货批发部' }
  db.insert('company', { ...company, createTime })
  hire(db, ACCOUNTS.owner, true)
  hire(db, ACCOUNTS.salesperson, false)
  if (isExperience) hire(db, VISITOR, true)
}

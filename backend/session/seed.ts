/*
 * Fills a new database with a company, its default roles and its first staff. sampleFounding only
 * builds the data of a sample shop; furnishCompany writes the company, the roles and the owner;
 * seedStaff then adds the other staff. furnishCompany has to run before seedStaff, because hiring
 * assigns roles by id. Staff hired after seedStaff has set the shortcuts keep an empty
 * mobileHomeCfg.
 */
import { passwordDigest, standInPasswordForm } from '@/foundation/core/password'
import type { Founding, SampleShop, SeedOptions } from '../frame/area'
import type { Database } from '../frame/database'
import { writeSetting } from '../frame/settings'
import { type AccountName, ACCOUNTS, VISITOR } from './accounts'
import { hashPassword } from './passwords'
import { assignRoles, DEFAULT_ROLES } from './rights'

/**
 * The explicit offset fixes one instant, whatever time zone the machine runs in.
 */
const createTime = Date.parse('2024-03-18T09:30:00+08:00')

const MAIN_STORE = 1

const OWNER_SHORTCUTS = '20,21,22,23,30,31,1,3,10,11,15,16,63,64,12,70,6,7'
/** She may not open the last of them. */
const SALESPERSON_SHORTCUTS = '20,21,30,1,64'

const hashOf = (password: string) => hashPassword(standInPasswordForm(passwordDigest(password)))

type Person = Founding['owner'] & { createTime: number }
type Account = (typeof ACCOUNTS)[AccountName]

/**
 * Inserts the staff row first, since the role and the setting refer to its id. An account name
 * made only of digits, such as 13800000004, also becomes the mobile number; any other leaves it
 * empty. isOwner decides both the registrant flag and the role.
 */
function hire(db: Database, person: Person, isOwner: boolean): void {
  db.insert('staff', {
    ...person,
    cellphone: /^\d+$/.test(person.userName) ? person.userName : '',
    homeStoreId: MAIN_STORE,
    registrantFlag: isOwner,
  })
  assignRoles(db, person.id, [DEFAULT_ROLES[isOwner ? 'manager' : 'salesperson'].id])
  // The trigger settingsOfNewStaff also inserts a userConfig row for new staff, under
  // 'businessConfig'. Inserting that key here as well would break the primary key.
  db.insert('userConfig', {
    userId: person.id,
    configKey: 'isShowNewHomePage',
    configValue: '1',
  })
}

export function furnishCompany(db: Database, { company, owner }: Founding): void {
  db.insert('company', company)
  // The roles must be in place before hire, which refers to their ids 1 and 2.
  for (const role of Object.values(DEFAULT_ROLES)) db.insert('roles', role)
  hire(db, { ...owner, createTime: company.createTime }, true)
}

const COMPANIES = {
  web: { id: 1001, comName: '国华百货批发部' },
  experience: { id: 9001, comName: 'Corvio体验店' },
  retail: { id: 1002, comName: '晓芸便利店' },
  warehouse: { id: 1003, comName: '振兴仓储批发' },
}

/** The small shops: an owner, and a second hand without a password who appears on sample orders. */
const SMALL_SHOPS: Partial<Record<SampleShop, { owner: Account; assistant: Founding['owner'] }>> = {
  retail: {
    owner: ACCOUNTS.retailer,
    assistant: { id: ACCOUNTS.salesperson.id, userName: '13800000004', name: '何小雨' },
  },
  warehouse: {
    owner: ACCOUNTS.dispatcher,
    assistant: { id: ACCOUNTS.salesperson.id, userName: '13800000007', name: '郑海燕' },
  },
}

export function sampleFounding(shop: SeedOptions['shop']): Founding {
  // Shops without an entry in SMALL_SHOPS fall back to the usual owner. The password is split off
  // because staff has no such column; only its hash goes into the row.
  const { password, ...owner } = SMALL_SHOPS[shop]?.owner ?? ACCOUNTS.owner
  return {
    company: { ...COMPANIES[shop], createTime },
    owner: { ...owner, passwordHash: hashOf(password) },
    certificate: { industryAttributeId: shop === 'retail' ? 2 : 1, industryId: 12 },
  }
}

/** For a room whose samples need a colleague of their own. */
export function hireSample(db: Database, { password, ...person }: Account): void {
  hire(db, { ...person, passwordHash: hashOf(password), createTime }, false)
}

export function seedStaff(db: Database, { shop }: SeedOptions): void {
  const isRetail = shop === 'retail'
  const { password, ...salesperson } = ACCOUNTS.salesperson
  // An assistant of a small shop comes without a passwordHash, so that column stays null.
  const second = SMALL_SHOPS[shop]?.assistant ?? { ...salesperson, passwordHash: hashOf(password) }
  hire(db, { ...second, createTime }, false)
  if (shop === 'experience') hire(db, { ...VISITOR, createTime }, true)
  // There is no WHERE: every staff row gets one of the two lists by its registrantFlag, so this
  // must follow the hires above.
  const sql = 'UPDATE staff SET mobileHomeCfg = iif(registrantFlag, ?, ?)'
  db.run(sql, OWNER_SHORTCUTS, SALESPERSON_SHORTCUTS)
  if (!isRetail) return
  writeSetting(db, 'showRetailInterface', 1)
  writeSetting(db, 'fastPayment', 1)
}

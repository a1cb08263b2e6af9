import { ACCOUNT_ITEM } from '../books/money'
import { joinAreas } from '../frame/area'
import { chainArea } from './chain'
import { ledgerEndpoints } from './ledger'
import { recordEndpoints } from './records'
import { searchEndpoints } from './search'
import { seedSuppliers } from './seed'

/** The suppliers' records. What they are owed follows from the books. */
export const suppliersArea = joinAreas(chainArea, {
  // The list of items begins with income, which no payment is. So everybody starts as if she had
  // chosen the right one before.
  schema: `
    CREATE TRIGGER paymentItemOfNewStaff AFTER INSERT ON staff BEGIN
      INSERT INTO userConfig
      VALUES (new.id, 'supplierDebt.accountItem', '${JSON.stringify({ id: ACCOUNT_ITEM.purchases })}');
    END;`,
  seed: seedSuppliers,
  endpoints: [...recordEndpoints, ...searchEndpoints, ...ledgerEndpoints],
})

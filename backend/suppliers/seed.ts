import { setSupplierOpeningDebt } from '../books/money'
import { BOOKS_AGE_IN_DAYS, DAY } from '../books/seed/fixed'
import type { Database } from '../frame/database'
import { ACCOUNTS } from '../session/accounts'

/** Suppliers that journeys may rely on. The random purchases leave them alone. */
export const SUPPLIERS = {
  /** No documents and no discount: he can be deleted. */
  plain: { id: 1, supplierName: '恒达日化批发', handler: '赵恒', cellphone: '13700000001' },
  /** Is owed an opening debt of 200, and has no other document. */
  creditor: { id: 2, supplierName: '清泉山水业', handler: '钱立新', cellphone: '13700000002' },
  /** Has the fixed purchases. */
  regular: { id: 3, supplierName: '杭州联丰商贸', handler: '孙美华', cellphone: '13700000003' },
  /** A discount of 95, and no documents. */
  discounting: { id: 4, supplierName: '好味来食品厂', cellphone: '13700000004', discount: 95 },
  stopped: { id: 5, supplierName: '老城文具行', cellphone: '13700000005', status: 0 },
}

const OTHERS = [
  ['义乌市百汇日用百货供应链管理有限公司杭州分公司', '周建国', '勾庄路218号'],
  ['金穗粮油', '吴秀兰', '良渚粮油市场B区12号'],
  ['明达数码', '郑凯', '文三路388号'],
]

export function seedSuppliers(db: Database): void {
  const createTime = Date.now() - BOOKS_AGE_IN_DAYS * DAY
  for (const supplier of Object.values(SUPPLIERS))
    db.insert('suppliers', { ...supplier, createTime })
  OTHERS.forEach(([supplierName, handler, address], index) => {
    const cellphone = `1375810${2046 + index * 1317}`
    db.insert('suppliers', { supplierName, handler, address, cellphone, createTime })
  })
  const debt = { supplierId: SUPPLIERS.creditor.id, owed: 200, remark: '旧账本结转' }
  setSupplierOpeningDebt(db, debt, { id: ACCOUNTS.owner.id, time: createTime })
}

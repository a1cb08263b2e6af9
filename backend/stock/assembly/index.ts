/*
 * Declares the endpoints for assembly orders: listing, reading, saving as a draft, confirming, and
 * deleting a draft. Listing and reading are queries put together from the shared pieces of SQL
 * below, while saving goes to save.ts. Reading and deleting first look the order up through
 * askedOrder, by the ordersSn that the app sends.
 */
import type { Right } from '@/foundation/core/constants/rights'
import {
  ASSEMBLY_TYPE,
  type AssemblyHeader,
  type AssemblyLine,
  type AssemblyRow,
  SIDE,
} from '@/features/stock/assembly/types'
import { maySeePurchasePrices } from '../../books/catalogue/read'
import { deleteDraft, readAsked } from '../../books/documents'
import { within } from '../../books/scope'
import { type Area, type Call, endpoint } from '../../frame/area'
import { readTime } from '../../frame/days'
import { readPage } from '../../frame/pages'
import { ok } from '../../frame/replies'
import { saveAssembly } from './save'
import { seedAssemblies } from './seed'

const BASE = '/admin/inner/goods/assembly'

/**
 * The type is not stored as such: a kit that comes in was assembled, one that goes out was taken
 * apart. A query using this needs the alias `kit` from WITH_KIT.
 */
const TYPE = `iif(kit.direction > 0, ${ASSEMBLY_TYPE.assemble}, ${ASSEMBLY_TYPE.disassemble})`

const HEADER = `
  ordersSn, ${TYPE} AS ordersType, state AS status, storehouseId AS depotId, businessTime,
  documents.remark, documents.optimisticLockVersion,
  (SELECT name FROM storehouses WHERE id = storehouseId) AS depotName,
  (SELECT name FROM staff WHERE id = handlerId) AS handlerName`

/**
 * Counts on exactly one line with showOrder 0 in a document. Without one the order would drop out
 * of the list, and with two it would appear twice.
 */
const WITH_KIT = `documents JOIN documentLines AS kit ON documentId = documents.id AND kit.showOrder = 0`

/**
 * `line` is a table alias pasted into the SQL, so it has to come from the code and not from input.
 */
const unitOf = (line: string) => `(SELECT name FROM units WHERE id = ${line}.unitId)`

function listOrders(call: Call) {
  const { input, user } = call
  // Where a filter is null, coalesce compares the column with itself and so does not narrow the
  // list. The order number matches on any part of it, the goods number only in full, and the end
  // of the period is exclusive.
  const sql = `
    SELECT ${HEADER}, goods.name AS goodsName, quantity, ${unitOf('kit')} AS unit
    FROM ${WITH_KIT} JOIN goods ON goods.id = goodsId
    WHERE kind = 'assembly' AND ${within(user.scope.view, 'documents.storeId')}
      AND instr(ordersSn, upper(:ordersSn)) AND :goodsSn IN ('', goodsSn)
      AND ${TYPE} = coalesce(:type, ${TYPE}) AND state = coalesce(:status, state)
      AND storehouseId = coalesce(:depotId, storehouseId) AND handlerId = coalesce(:handlerId, handlerId)
      AND documents.createTime >= coalesce(:begin, 0) AND (:end IS NULL OR documents.createTime < :end)
    ORDER BY documents.createTime DESC, documents.id DESC`
  return readPage<AssemblyRow>(call, sql, {
    ordersSn: input.text('ordersSn'),
    goodsSn: input.text('assembleGoodsSn'),
    type: input.number('ordersType'),
    status: input.number('status'),
    depotId: input.number('depotId'),
    handlerId: input.number('handlerId'),
    begin: readTime(input, 'createTimeBegin'),
    end: readTime(input, 'createTimeEnd'),
  })
}

const askedOrder = (call: Call) => readAsked(call, call.input.text('ordersSn'), 'assembly')

function getOrder(call: Call) {
  const { db, user } = call
  const { id } = askedOrder(call)
  // Left out of the query altogether for a user who may not see it, so the reply does not even
  // have the key.
  const cost = maySeePurchasePrices(user) ? ', line.truePrice AS unitCost' : ''
  const lines = `
    SELECT goodsId, goodsSn, goods.name, specs, ${unitOf('line')} AS unit, quantity,
      iif(line.showOrder = 0, ${SIDE.kit}, ${SIDE.component}) AS type ${cost}
    FROM documentLines AS line JOIN goods ON goods.id = goodsId
    WHERE documentId = ? ORDER BY line.showOrder`
  return {
    order: db.get<AssemblyHeader>(`SELECT ${HEADER} FROM ${WITH_KIT} WHERE documents.id = ?`, id),
    goodsGroup: db.all<AssemblyLine>(lines, id),
  }
}

/** Whoever may only complete orders sees the drafts. */
const EITHER: Right[] = ['storeOrderEdit', 'storeOrderConfirm']

/** Kits made of components, and taken apart again. They move stock at once. */
export const assemblyArea: Area = {
  seed: seedAssemblies,
  endpoints: [
    endpoint(`${BASE}/assemblyOrdersListJSON.ac`, EITHER, listOrders),
    endpoint(`${BASE}/assemblyOrdersGet.ac`, EITHER, getOrder),
    endpoint(`${BASE}/insertAssemblyOrders.ac`, 'storeOrderEdit', (call) =>
      saveAssembly(call, true),
    ),
    endpoint(`${BASE}/confirmAssemblyOrders.ac`, 'storeOrderConfirm', (call) =>
      saveAssembly(call, false),
    ),
    endpoint(`${BASE}/deleteAssemblyOrders.ac`, 'deleteAssemblyOrders', (call) => {
      deleteDraft(call.db, askedOrder(call), call.user)
      return ok()
    }),
  ],
}

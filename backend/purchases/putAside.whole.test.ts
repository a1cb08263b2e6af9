// A document that was put aside goes on as if it had not been: restored after the app has ended, opened as a draft, or copied.
import { nextTick } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import {
  type Backup,
  type BackupPlace,
  leftBackupPlaces,
  newBackupPlace,
} from '@/domain/documents/editor/backup'
import { offerGoodsById } from '@/domain/lines/goodsDetails'
import { getPurchase } from '@/features/purchases/api'
import { PURCHASE, PURCHASE_RETURN, type PurchaseKind } from '@/features/purchases/kinds'
import { editorKindOf } from '@/features/purchases/purchaseEdit/editorKind'
import type { PurchaseEditParams } from '@/features/purchases/additions'
import {
  openBackup as restorePurchase,
  openPurchase,
} from '@/features/purchases/purchaseEdit/opening'
import {
  type PurchaseEditor,
  usePurchaseEditor,
} from '@/features/purchases/purchaseEdit/purchaseEditCtrl'
import type { PurchaseBackup } from '@/features/purchases/purchaseEdit/types'
import { getOrder } from '@/features/sales/api'
import { useCheckout } from '@/features/sales/checkout/checkoutCtrl'
import { openBasket, restoreBasket } from '@/features/sales/checkout/opening'
import { SALE, SALE_RETURN } from '@/features/sales/orderKinds'
import { openBackup as restoreReturn, openReturn } from '@/features/sales/returnEdit/opening'
import { type ReturnEditor, useReturnEditor } from '@/features/sales/returnEdit/returnEditCtrl'
import { openBackup as restoreSale, openOrder } from '@/features/sales/saleEdit/opening'
import { type SaleEditor, useSaleEditor } from '@/features/sales/saleEdit/saleEditCtrl'
import { AppContext } from '@/foundation/core/appContext'
import { ALL_RIGHTS } from '@/foundation/core/constants/rights'
import { registerRooms } from '@/foundation/platform/rooms'
import { openKeyBoard } from '@/foundation/widgets'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { readDocument } from '../books/documents'
import { CLIENTS, FREIGHT_ITEM, MILK_BATCHES } from '../books/seed/fixed'
import { connectShop } from '../connectShop'
import type { Database } from '../frame/database'
import { freeShops, someOf } from '../histories'
import { openOnScreen } from '../openOnScreen'
import { bookSale, seedLine } from '../sales/seed/bookSale'
import { ACCOUNTS } from '../session/accounts'
import { SUPPLIERS } from '../suppliers/seed'
import { bookPurchase } from './seed/bookPurchase'

// The real platform stays, except for its messages, which nobody could see or answer here.
vi.mock('@/foundation/platform', async (load) => ({
  ...(await load<object>()),
  toastShow: vi.fn(),
  showAlert: vi.fn(),
  // Every question is answered with yes, so a step that asks for consent goes on.
  showConfirm: async () => true,
}))
// The keyboard gives no amount by itself. A step queues one with type() before it opens the
// keyboard.
vi.mock('@/foundation/widgets', async (load) => ({
  ...(await load<object>()),
  openKeyBoard: vi.fn(),
}))
const { id: supplierId, supplierName: text, discount } = SUPPLIERS.discounting
// Vitest lifts this call above the constants before it. That works because they are read only when
// pickSupplier is called, not when the mock is set up.
vi.mock('@/features/suppliers/pickers/suppliers', () => ({
  pickSupplier: async () => ({ id: supplierId, text, discount }),
}))

// With all rights, no step is refused or hidden for want of one.
AppContext.rights = new Set(ALL_RIGHTS)
registerRooms([{ documentKinds: [SALE, SALE_RETURN, PURCHASE, PURCHASE_RETURN] }])
afterEach(freeShops)

const { water, candle, milk } = GOODS
const saleClient = { val: CLIENTS.member.id, text: CLIENTS.member.clientName }

type Editor = (SaleEditor | ReturnEditor | PurchaseEditor) & { close(): void }

/** How the screens of one kind of document open it. */
interface Ways<Opening, Params, Own extends object> {
  open(params: Params): Promise<Opening>
  /**
   * The backup is laid over an opening that was made without parameters.
   */
  restore(backup: Backup<Own>, opened: Opening): Promise<Opening | undefined>
  use(opening: Opening, place: BackupPlace): Omit<Editor, 'close'>
  draft(ordersSn: string): Params
  /**
   * Unlike a draft, which is opened by its number alone, a copy has to read the saved document
   * first.
   */
  copy(ordersSn: string): Promise<Params>
}

/**
 * Backups are written and looked for under this one name, so both sides must use it.
 */
const KEPT = 'document'

/**
 * Turns the ways of one kind of document into a desk, which opens an editor or puts one aside and
 * takes it up again. Each way of putting aside closes the given editor and returns a new one, so
 * the caller must go on with the returned one.
 */
function deskOf<Opening, Params extends object, Own extends object>(
  ways: Ways<Opening, Params, Own>,
) {
  // A new document gets a backup place of its own. A restored one passes in the place where its
  // backup was found, and goes on there.
  const show = (opening: Opening, place = newBackupPlace(KEPT)) =>
    openOnScreen(() => ways.use(opening, place)) as Editor
  const open = async (params: Params) => show(await ways.open(params))
  // The draft is found as the document with the highest id, so nothing else may be booked between
  // saving and reading.
  const saved = async (editor: Editor, db: Database) => {
    await editor.save.saveDraft()
    editor.close()
    return db.value<string>('SELECT ordersSn FROM documents ORDER BY id DESC')!
  }
  return {
    open,
    aside: {
      // The editor is closed without saving, so what comes back can only stem from the backup that
      // it left.
      async restored(editor: Editor) {
        editor.close()
        const [place] = await leftBackupPlaces(KEPT)
        const backup = place!.read() as Backup<Own>
        return show((await ways.restore(backup, await ways.open({} as Params)))!, place)
      },
      draft: async (editor: Editor, db: Database) => open(ways.draft(await saved(editor, db))),
      copy: async (editor: Editor, db: Database) => open(await ways.copy(await saved(editor, db))),
    },
  }
}

const draft = (ordersSn: string) => ({ ordersSn })
/**
 * The details name the lines orderGood, while the editors expect them as goodsGroup.
 */
const copyOf =
  ({ itemType }: typeof SALE) =>
  async (ordersSn: string) => {
    const { order, orderGood: goodsGroup } = await getOrder(ordersSn, itemType)
    return { copyOrder: { order, goodsGroup } }
  }
const copyPurchase = async (purchaseSn: string, kind: PurchaseKind) => {
  const { order, orderGood: goodsGroup } = await getPurchase(kind, purchaseSn)
  return { copyOrder: { order, goodsGroup } }
}

/**
 * Orders and returns share their functions and differ in the kind handed to them.
 */
const purchases = (kind: PurchaseKind) =>
  deskOf({
    open: (params: PurchaseEditParams) => openPurchase(editorKindOf(kind), params),
    restore: (backup: Backup<PurchaseBackup>, opened) =>
      restorePurchase(editorKindOf(kind), backup, opened),
    use: (opening, place) => usePurchaseEditor(editorKindOf(kind), opening, place),
    draft: (purchaseSn) => ({ purchaseSn }),
    copy: (purchaseSn) => copyPurchase(purchaseSn, kind),
  })

/**
 * The till copies as a sale does, because its baskets are saved as sales.
 */
const DESKS = {
  sale: deskOf({
    open: openOrder,
    restore: restoreSale,
    use: useSaleEditor,
    draft,
    copy: copyOf(SALE),
  }),
  till: deskOf({
    open: openBasket,
    restore: restoreBasket,
    use: useCheckout,
    draft,
    copy: copyOf(SALE),
  }),
  saleReturn: deskOf({
    open: openReturn,
    restore: restoreReturn,
    use: useReturnEditor,
    draft,
    copy: copyOf(SALE_RETURN),
  }),
  purchase: purchases(PURCHASE),
  purchaseReturn: purchases(PURCHASE_RETURN),
}

const bottles = [seedLine({ ...water, price: 1.7 }, 10)]
const numberOf = (db: Database, id: number) => readDocument(db, id).ordersSn

type Start = (db: Database) => Promise<Editor>
/** The last three give back what was sold or bought. */
const STARTS: Record<string, [desk: keyof typeof DESKS, open: Start]> = {
  'a sale': ['sale', () => DESKS.sale.open({ saleClient })],
  'a basket': ['till', () => DESKS.till.open({ saleClient })],
  'a purchase': ['purchase', () => DESKS.purchase.open({})],
  'a return': [
    'saleReturn',
    async () => {
      const editor = await DESKS.saleReturn.open({})
      // The client is chosen as if tapped in the list. The check also tells TypeScript which of
      // the editors this is.
      if ('client' in editor) await editor.client.takeTapped(saleClient)
      return editor
    },
  ],
  'a return to a supplier': ['purchaseReturn', () => DESKS.purchaseReturn.open({})],
  'the return of a sale': [
    'saleReturn',
    async (db) => {
      // The sale is booked straight into the database and then copied, which gives the return the
      // lines that it starts with.
      const sale = { clientId: saleClient.val, lines: bottles }
      const copied = await copyOf(SALE)(numberOf(db, bookSale(db, sale, ACCOUNTS.owner)))
      return DESKS.saleReturn.open({ ...copied, formPage: 'saleDetail' })
    },
  ],
  'the return of a purchase': [
    'purchaseReturn',
    async (db) => {
      // The copy is read as a purchase, though it opens as a return: the kind here is that of the
      // source.
      const id = bookPurchase(db, { supplierId, lines: bottles }, ACCOUNTS.owner)
      return DESKS.purchaseReturn.open(await copyPurchase(numberOf(db, id), PURCHASE))
    },
  ],
}

type Step = (editor: Editor) => unknown
/**
 * The water must have a line already. play sees to that before the first step.
 */
const bottle = ({ store }: Editor) => store.lineOfUnit(water.goodsSn)!
/**
 * The amount is good for one opening of the keyboard, so it has to be queued anew for each step.
 */
const type = (amount: number) => vi.mocked(openKeyBoard).mockResolvedValueOnce(amount)

async function add(editor: Editor, goods: typeof candle | typeof milk, unitId = goods.unitId) {
  const { store, header } = editor
  // Purchase editors tell their own supplier; the others are used with the one client of this
  // test. A supplier not yet chosen counts as 0.
  const party = 'party' in editor ? editor.party.supplier.value?.id : saleClient.val
  await offerGoodsById({ store, context: { partyId: party ?? 0, storehouseId: header.depotId } }, [
    goods.id,
  ])
  // The goods have to be offered first, since the store finds a line only for goods that it knows.
  store.stepQuantity(store.lineOfUnit(goods.goodsSn, unitId)!, 1)
}

/**
 * The names appear in the titles of the tests. Each step may come before and after the putting
 * aside, even the same one twice, so it must not rely on being the first.
 */
const LINES: Record<string, Step> = {
  'a bottle more': ({ store }) => store.stepQuantity(store.lineOfUnit(water.goodsSn)!, 1),
  'a box': ({ store }) => store.stepQuantity(store.lineOfUnit(water.goodsSn, water.box.unitId)!, 1),
  'half a bottle': (editor) => editor.store.setQuantity(bottle(editor), 0.5),
  'a candle': (editor) => add(editor, candle),
  'a remark': (editor) => editor.store.setRemark(bottle(editor), '冰的'),
}
const PRICES: Record<string, Step> = {
  'a price': (editor) => editor.store.enter(bottle(editor), 'price', 1.5),
  'a price after discount': (editor) => editor.store.enter(bottle(editor), 'truePrice', 1.3),
  'none, and one again': async (editor) => {
    editor.store.removeGoods(water.goodsSn)
    // Watchers get to see the document without goods before a bottle returns. Without the wait,
    // both changes would reach them as one.
    await nextTick()
    editor.store.stepQuantity(bottle(editor), 1)
  },
}
/**
 * These steps change what is due or paid rather than the lines. Points need an editor with offers;
 * in a purchase that step does nothing.
 */
const MONEY: Record<string, Step> = {
  'a discount': ({ store }) => store.setOrderDiscount(80),
  freight: ({ header }) => Object.assign(header, { otherCost: 5, otherAccountItem: FREIGHT_ITEM }),
  '0.30 let off': ({ amounts }) => {
    type(0.3)
    return amounts.editWipeZero()
  },
  'a payment of 1': ({ paying }) => {
    type(1)
    return paying.editAmount(paying.payments.value[0]!)
  },
  'no payment': ({ paying }) => paying.setPaid(paying.payments.value[0]!, false),
  'points for 1': (editor) => 'offers' in editor && editor.offers.togglePoints(1),
}
const DATES: Record<string, Step> = {
  'milk with other dates': async (editor) => {
    await add(editor, milk)
    // The batch keeps its id and number but gets dates typed by hand, which lie about 173 days
    // apart. They have to survive along with the line.
    const { id: batchId, batchSn } = MILK_BATCHES.fresh
    const batch = {
      batchId,
      batchSn,
      produceDate: 1_700_000_000_000,
      expireDate: 1_715_000_000_000,
    }
    editor.store.setBatch(editor.store.lineOfUnit(milk.goodsSn)!, batch)
  },
}

/**
 * A draft tells what its goods are to give back, not what was paid for them. So a price that was typed for
 * copied goods is left out here, and the money of returns, which is another test's.
 */
const STEPS: Record<string, Record<string, Step>> = {
  'a sale': { ...LINES, ...PRICES, ...MONEY },
  'a basket': { ...LINES, ...PRICES, ...MONEY },
  'a purchase': { ...LINES, ...PRICES, ...MONEY, ...DATES },
  'a return': { ...LINES, ...PRICES },
  'a return to a supplier': { ...LINES, ...PRICES },
  'the return of a sale': LINES,
  'the return of a purchase': LINES,
}

interface History {
  start: string
  before: string
  aside: 'restored' | 'draft' | 'copy'
  after: string
}

/**
 * Every step is paired with every step of the same start, for each way of putting aside. A plain
 * return has 8 steps and so 8 × 3 × 8 = 192 histories; all starts together come to 2385, of which
 * someOf makes a choice.
 */
const HISTORIES = Object.entries(STEPS).flatMap(([start, steps]) =>
  Object.keys(steps).flatMap((before) =>
    (['restored', 'draft', 'copy'] as const).flatMap((aside) =>
      Object.keys(steps).map((after): History => ({ start, before, aside, after })),
    ),
  ),
)

/** A copy is a document of its own, which has the lines of the first, but neither its money nor its batches. */
function standingOf(editor: Editor, { start, aside }: History) {
  // Only plain values are taken, so that editors of two separate plays can be compared after they
  // are closed.
  const { store, amounts, paying } = editor
  const lines = store.lines.map((line) => {
    const { goodsSn, unitId, type, quantity, price, discount, truePrice, remark } = line
    const { batchSn, produceDate, expireDate } = line.batch ?? {}
    // Both plays of a history get the same value of aside, so the batches are left out on both
    // sides.
    const batch = aside === 'copy' ? [] : [batchSn, produceDate, expireDate]
    return { goodsSn, unitId, type, quantity, price, discount, truePrice, remark, batch }
  })
  // The test goes by the name of the start: each one with "return" in it is compared by its lines
  // alone.
  if (aside === 'copy' || start.includes('return')) return { lines }
  const payments = paying.payments.value.map(({ accountId, amount }) => [accountId, amount])
  return { lines, due: amounts.totalInvoiceAmount.value, payments }
}

/**
 * Plays one history in a fresh shop, with or without the putting aside, and tells how the document
 * stands at the end. Everything else is the same in both cases, so a difference can only come from
 * the putting aside.
 */
async function play(history: History, isPutAside: boolean) {
  // Whatever a former play kept in the browser must not be taken up by this one.
  localStorage.clear()
  const db = connectShop()
  const { start, before, aside, after } = history
  const [desk, open] = STARTS[start]!
  const steps = STEPS[start]!
  let editor = await open(db)
  // A return copied from a purchase can bring its supplier along; the other purchases choose the
  // mocked one.
  if ('party' in editor && !editor.party.supplier.value) await editor.party.choose()
  // Copied documents have their lines already. The others start with one bottle, which the steps
  // need.
  if (editor.store.lines.length === 0) await add(editor, water)
  await steps[before]!(editor)
  // Vue runs watchers after the change, so the editor must not be closed before they have answered
  // the step.
  await nextTick()
  // The former editor is closed by now, and the last step has to work on the new one.
  if (isPutAside) editor = await DESKS[desk].aside[aside](editor, db)
  await steps[after]!(editor)
  await nextTick()
  const standing = standingOf(editor, history)
  editor.close()
  return standing
}

// No amounts are written down as expected: the play without interruption sets the standard for the
// one with it.
it.each(someOf(HISTORIES, 37))('$start with $before, $aside, then $after', async (history) => {
  expect(await play(history, true)).toEqual(await play(history, false))
})

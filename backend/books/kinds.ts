/** With whom the shop keeps an account. Amounts are stored as the shop's claims, hence the sign. */
export const PARTIES = {
  client: { column: 'clientId', noun: '客户', sign: 1 },
  supplier: { column: 'supplierId', noun: '供应商', sign: -1 },
} as const

export type Party = keyof typeof PARTIES

interface Kind {
  /** The letters that its numbers start with. */
  prefix: string
  /** Whose debt it changes, if it names one. */
  party?: Party
  /**
   * How its lines move goods, each in its own direction. `owned`: they become or cease to be the
   * shop's, and move at once unless the document is deferred. `handedOver`: they pass the
   * warehouse's door for a deferred document.
   */
  stock?: 'owned' | 'handedOver'
  /** What comes in costs what its line comes to, not the warehouse's average. */
  setsCost?: true
  /** Each line that comes in is one that left another warehouse, and names it as its source. */
  carries?: true
  /** Receipts or payments can settle it. */
  isOrder?: true
  /** It is raised from a document of these kinds, and revoked with it. */
  follows?: readonly string[]
}

const ORDERS = ['sale', 'saleReturn', 'purchase', 'purchaseReturn', 'transfer'] as const

const TABLE = {
  /** Wholesale and retail alike. */
  sale: { prefix: 'XS', party: 'client', stock: 'owned', isOrder: true },
  /** Its exchange lines go out. */
  saleReturn: { prefix: 'XT', party: 'client', stock: 'owned', isOrder: true },
  purchase: { prefix: 'CG', party: 'supplier', stock: 'owned', isOrder: true, setsCost: true },
  purchaseReturn: { prefix: 'CT', party: 'supplier', stock: 'owned', isOrder: true },
  transfer: { prefix: 'DB', stock: 'owned', carries: true },
  /** A kit goes one way and its components the other. */
  assembly: { prefix: 'ZZ', stock: 'owned', setsCost: true },

  /** The pending ones have no lines: what waits is what their order has not handed over yet. */
  pendingOut: { prefix: 'DCK', follows: ORDERS },
  pendingIn: { prefix: 'DRK', follows: ORDERS },
  storeOut: { prefix: 'CK', stock: 'handedOver', follows: ORDERS },
  storeIn: { prefix: 'RK', stock: 'handedOver', follows: ORDERS },
  count: { prefix: 'PD', stock: 'owned' },
  openingStock: { prefix: 'QC', stock: 'owned' },

  receipt: { prefix: 'SK', party: 'client' },
  refund: { prefix: 'SK', party: 'client', follows: ['sale'] },
  deposit: { prefix: 'SK', party: 'client' },
  openingDebt: { prefix: 'SK', party: 'client' },
  payment: { prefix: 'FK', party: 'supplier' },
  supplierRefund: { prefix: 'FK', party: 'supplier' },
  supplierOpeningDebt: { prefix: 'FK', party: 'supplier' },

  openingBalance: { prefix: 'JZ' },
  /** Income or expense without a party. */
  charge: { prefix: 'JZ' },
  /** Two payments that cancel out. */
  accountTransfer: { prefix: 'JZ' },
  /** Money taken at the counter without an order. */
  quickReceipt: { prefix: 'KS' },
  quickRefund: { prefix: 'KT', follows: ['quickReceipt', 'sale'] },
} as const satisfies Record<string, Kind>

export type DocumentKind = keyof typeof TABLE

/** All that the books know of a kind of document. The views are written from this table. */
export const KINDS: Record<DocumentKind, Kind> = TABLE

export const kindsWhere = (test: (kind: Kind) => unknown) =>
  (Object.keys(KINDS) as DocumentKind[]).filter((name) => test(KINDS[name]))

/** An SQL condition. The plus keeps the planner from starting at the index of kinds. */
export const kindIs = (test: (kind: Kind) => unknown) =>
  `+kind IN (${kindsWhere(test)
    .map((name) => `'${name}'`)
    .join()})`

import type { Component } from 'vue'
import type { Right } from '@/foundation/core/constants/rights'
import type { StaleMarks } from '@/foundation/platform/events'
import type {
  FilterField,
  OpenPeriod,
  Option,
  PeriodRules,
  StepKind,
  SteppedPeriod,
} from '@/foundation/widgets'

/**
 * How a value is written. An `amount` is money; a summed `quantity` is cut to the company's
 * precision, while a `number` stands as it came; a `percent` has two places.
 */
export type ColumnKind = 'text' | 'amount' | 'quantity' | 'number' | 'percent' | 'time' | 'day'

export type Look = 'cards' | 'table'

export interface Column<Row> {
  /** The row's member. It also names the column in the stored layout and in a sort. */
  key: keyof Row & string
  text: string
  /** Text unless given. */
  kind?: ColumnKind
  /** In pixels, where the usual width of its kind will not do. */
  width?: number
  /** A tap on its head sorts. */
  sorts?: boolean
  /** Takes the place of the value that `kind` writes. */
  show?: (row: Row) => string
  /** On a card its name stands before it, even with `show`. */
  named?: boolean
  /** A tap on its head offers these orders in place of its own. */
  orders?: readonly Option<string>[]
  /** The user chooses them in its head. */
  contents?: ColumnContents<Row>
  /** False keeps it from this user, whatever she has stored. */
  available?: () => boolean
  /** False until the user switches it on. */
  shown?: boolean
  /** The user cannot switch it. */
  fixed?: () => boolean
}

/** What the cells of a table's first column tell. A card tells the column's own value. */
interface ColumnContents<Row> {
  options: readonly Option<string>[]
  chosen: () => readonly string[]
  text: (row: Row) => string
  toggle: (key: string) => void
}

export interface SortKey {
  column: string
  direction: 'asc' | 'desc'
}

/** What the user asks for at the moment. A drill-down hands its period on. */
export interface Asked<Filters> {
  view: string
  /** With its kind where it is one of the steps. */
  period: OpenPeriod & { kind?: StepKind }
  /** Only those that the view offers, and those that no panel shows. */
  filters: Filters
  keyword: string
  /** One of the view's `search.fields`. */
  searchField: string
}

/** What the button of a row may do with its list. */
export interface RowInList<Row> {
  /** Changes members of the row in its place. */
  change: (members: Partial<Row>) => void
  /** Loads the list anew, and gives the row as it is now. */
  reload: () => Promise<Row | undefined>
}

/** A button at the end of a row. */
export interface RowAction<Row> {
  /** A row without a text has none. */
  text: (row: Row) => string | undefined
  run: (row: Row, list: RowInList<Row>) => unknown
}

/** One dimension or tab: a list of its own, under the report's conditions. */
export interface ReportView<Row, Filters> {
  key: string
  text: string
  /** The back end's list. */
  path: string
  /** The first tells what a row is: it leads the card, or stands fast at the table's left. */
  columns: readonly Column<Row>[]
  /** Without this right nothing is asked for. */
  right?: Right
  /** Where a next page may repeat a row, the member that tells. */
  rowKey?: keyof Row & string
  /** The address of a row's picture. */
  picture?: keyof Row & string
  showPictures?: (row: Row, asked: Asked<Filters>) => unknown
  /** A tapped row leads on. */
  open?: (row: Row, asked: Asked<Filters>) => unknown
  /** Of a card. */
  action?: RowAction<Row>
  /** Views that share this record keep the words when the user goes from one to another. */
  search?: {
    placeholder: string
    fields?: readonly Option<string>[]
    /** Said when the scanner fails, in place of the usual words. */
    scanFailure?: string
  }
  /** The user's document that keeps her arrangement of the columns. Without it there is none. */
  layoutKey?: string
  /** The card's main amount, which is also added up for each day and for the whole list. */
  amount?: keyof Row & string
  /** Heads the cards of each day with its date and amount. */
  time?: keyof Row & string
  /** Filters that are taken back when this view is chosen. */
  clears?: readonly (keyof Filters)[]
  /** This view has a screen of its own, which takes the present one's place. */
  enter?: (asked: Asked<Filters>) => unknown
}

export interface Report<Row extends object, Filters extends object> {
  look: Look
  /** Draws the `row` of a card whose text is more than figures. It emits `open`. */
  card?: Component
  /** Stands below the last card. */
  end?: Component
  /** How the user goes from one to another: tabs, or chips within a tab, or a sheet of dimensions. */
  viewsIn?: 'tabs' | 'chips' | 'sheet'
  views: readonly ReportView<Row, Filters>[]

  /** Steps through whole days, weeks or months, or takes any period of some rules. */
  period:
    { steps: readonly StepKind[]; usual: StepKind } | (PeriodRules & { usual: () => OpenPeriod })
  /** The user may change the look. The device keeps it, and the order, under these names. */
  keeps?: { look: string; order: string }
  /** Hears of each period that the user chooses. */
  periodChosen?: (period: OpenPeriod) => void
  /** How the period travels: one of `rules/times`, or the report's own. */
  times: (period: OpenPeriod) => object

  usualFilters: () => Filters
  /** The fields of a view. Those named in `bar` stand above the list, the others in the panel. */
  fields?: (draft: Filters, view: string) => readonly (FilterField<Filters> | false | undefined)[]
  bar?: readonly (keyof Filters & string)[]
  /** These have a line of their own while they narrow the list: a drill-down tells what it shows. */
  barIfSet?: readonly (keyof Filters & string)[]

  /** All conditions but the period, as the back end names them in a list, and `forSums`. */
  query: (asked: Asked<Filters>, forSums: boolean) => object
  sends: 'form' | 'json'
  /** The request goes to the cloud's report server. */
  inCloud?: boolean
  /** The member that carries the direction. */
  directionIn?: 'sord' | 'sort'
  /** One reply brings all rows: the request names no page and no order. */
  isWhole?: true
  /** The user may sort by several columns at once, each ascending first. */
  sortsBySeveral?: boolean

  /**
   * Sums of the whole search. Without a path they arrive with each page, as `summary`, or `add`
   * works them out from the rows of a whole reply.
   */
  sums?: {
    /** One that is `optional` is left out where it does not arrive. */
    figures: readonly (Column<Record<string, unknown>> & { optional?: boolean })[]
    path?: string
    add?: (rows: readonly Row[]) => Record<string, unknown>
    times?: (period: OpenPeriod) => object
  }

  /** What changes its rows besides documents. */
  movedBy?: readonly (keyof StaleMarks)[]
  remembers?: Remembering
  /** Offers all rows as workbooks of this name. */
  workbook?: (asked: Asked<Filters>) => string
  /** Lets the user choose what goes into a workbook. Nothing when she closes the choice. */
  exportedColumns?: (view: ReportView<Row, Filters>) => Promise<readonly Column<Row>[] | undefined>
  emptyText?: string
}

/** The choices that the device keeps for each user, and the name under which it does. */
export interface Remembering {
  name: string
  /** The period's own days, and not only its kind. */
  dates?: boolean
  /** Neither store nor dimension. */
  periodOnly?: boolean
  /** Also the period with which another screen has opened it. Otherwise only what the user chooses counts. */
  keepsHandedPeriod?: boolean
}

/** With what a screen opens: a drill-down's period and filters. */
export interface Opening<Filters> {
  view?: string
  period?: OpenPeriod | SteppedPeriod
  filters?: Partial<Filters>
  keyword?: string
}

/** A report as data. `ReportPane` and `ReportScreen` draw it. */
export const defineReport = <Row extends object, Filters extends object = object>(
  report: Report<Row, Filters>,
) => report

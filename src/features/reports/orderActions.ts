import { openDocument } from '@/domain/documents/kinds'
import { showActions } from '@/foundation/widgets'

/** Behind a report's row that names an order: the order, or its lines in the report. */
export const showOrderActions = (
  ordersSn: string | null | undefined,
  openLines: (ordersSn: string) => unknown,
) =>
  ordersSn &&
  showActions([
    { text: '查看单据明细', run: () => openDocument(ordersSn) },
    { text: '查看报表明细', run: () => openLines(ordersSn) },
  ])

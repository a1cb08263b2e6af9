/*
 * Fetches one page of views for a report. The side leaves the search and travels as its number,
 * `client` as `searchType` 2, while the page number goes into the query string and not the body.
 */
import {
  diraServices,
  pageOf,
  type RowsPage,
  unlessRefused,
  withoutEmptyFields,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { VIEW_SIDE, type ViewRow, type ViewSearch, type ViewSide } from './types'

export async function getViews(
  page: number,
  { side, ...search }: ViewSearch & { side: ViewSide },
): Promise<RowsPage<ViewRow>> {
  const reply = await diraServices.post<RowsPage<ViewRow>>(
    '/admin/inner/shoppost/getShopPostViewInfo.ac',
    { ...withoutEmptyFields(search), searchType: VIEW_SIDE[side] },
    { params: { page } },
  )
  return pageOf(unlessRefused(reply), (row) => filled<ViewRow>({}, row))
}

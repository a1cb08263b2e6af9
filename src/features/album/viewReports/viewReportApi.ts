import {
  diraServices,
  type RowsPage,
  unlessRefused,
  withoutEmptyFields,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { VIEW_SIDE, type ViewRow, type ViewSearch, type ViewSide } from './types'

const NO_ROW: ViewRow = {
  ...{ id: 0, viewTime: 0, clientId: 0, clientName: '', shopPostId: 0, content: '', imgUrl: '' },
  ...{ postViewCount: 0, viewPostCount: 0, viewClientCount: 0 },
}

export async function getViews(
  page: number,
  { side, ...search }: ViewSearch & { side: ViewSide },
): Promise<RowsPage<ViewRow>> {
  const { rows, total } = unlessRefused(
    await diraServices.post<Sent<RowsPage<ViewRow>>>(
      '/admin/inner/shoppost/getShopPostViewInfo.ac',
      { ...withoutEmptyFields(search), searchType: VIEW_SIDE[side] },
      { params: { page } },
    ),
  )
  return { rows: (rows ?? []).map((row) => filled(NO_ROW, row)), page, total: total ?? 0 }
}

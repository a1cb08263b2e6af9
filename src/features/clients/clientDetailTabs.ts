/**
 * Numbers the tabs of the client detail from 0 to 2.
 */
export const CLIENT_DETAIL_TAB_KEY = {
  clientInfor: 0,
  clientSalesStatisticsDetail: 1,
  clientAccessRecords: 2,
}

/**
 * Holds fixed data for reports: the chart colours, the three levels of a rating and the routes of
 * two charts. The colours go by position, so a new one belongs at the end, where it shifts none of
 * the others.
 */
export const ReportConstant = {
  chartTheme: {
    backgroundColor: '#FCFCFC',
    /** The first three stand for sales amounts, gross profit and quantities sold. */
    color: [
      '#ff6600',
      '#ffba00',
      '#2196f3',
      '#FE9616',
      '#8AED35',
      '#ff69b4',
      '#ba55d3',
      '#cd5c5c',
      '#ffa500',
      '#40e0d0',
      '#E95569',
      '#ff6347',
      '#7b68ee',
      '#00fa9a',
      '#ffd700',
      '#6699FF',
      '#ff6666',
      '#3cb371',
      '#b8860b',
      '#30e0e0',
    ],
  },
  reportLevel: [
    { val: 1, text: '优秀' },
    { val: 2, text: '良好' },
    { val: 3, text: '有待提高' },
  ],
  allStatisticalChartRoute: [
    { text: '销量走势', state: 'eventmenu.saleVolumeChart' },
    { text: '毛利分析', state: 'eventmenu.statisticalChartProfit' },
  ],
} as const

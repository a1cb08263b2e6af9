/*
 * Books quick receipts, which are money taken without naming an order, and lists, reads and prints
 * them. The endpoint, the samples and the pushed payments all go through takeReceipt, which checks
 * the request, deals with an earlier attempt, books the document and starts a trade for anything
 * but cash. The list and the single receipt share one SELECT over document, payment, account and
 * trade, so they show the same fields.
 */
import { BALANCE_ACCOUNT } from '@/domain/documents/rules/payWays'
import { fastReceiptOrderPrintData } from '@/features/finance/print/fastReceipt'
import type { FastReceipt, FastReceiptRequest } from '@/features/finance/types'
import { OrderType } from '@/foundation/core/constants/orderType'
import { checkMayView, within } from '../books/scope'
import { checkAmount } from '../books/amounts'
import { findClient } from '../books/clients'
import { bookDocument, readDocument } from '../books/documents'
import { ACCOUNT_ITEM } from '../books/money'
import { DAY, SETTLEMENT_ACCOUNTS } from '../books/seed/fixed'
import { type Actor, STATE } from '../books/types'
import { closeTrade, PAY_CODES, startTrade, type TradeRow } from '../documents/trades'
import { type Area, type Call, endpoint, openEndpoint } from '../frame/area'
import type { Database } from '../frame/database'
import { IN_PERIOD, readPeriod } from '../frame/days'
import { readPage } from '../frame/pages'
import { ok, refuse } from '../frame/replies'
import { readSetting } from '../frame/settings'
import { ACCOUNTS } from '../session/accounts'
import { renderHelpPage } from '../session/helpPages'

const HOUR = 60 * 60 * 1000

/**
 * A receipt gives one row because takeReceipt books a single payment. Item, client and trade are
 * optional and so are left joins: cash has no trade and gets its payType from coalesce. The text
 * ends in a WHERE clause, to which callers add their own conditions.
 */
const RECEIPTS = `
  SELECT ordersSn AS receiptSn, businessTime AS createTime, needAmount AS amount, documents.remark,
    coalesce(trades.payType, 'cash') AS payType, trades.tradeSn, thirdTradeSn, tradeStatus, refundStatus,
    clientName, accounts.name AS accountName, accountItems.name AS accountItemName, staff.name AS handlerName
  FROM documents
  JOIN documentPayments ON documentId = documents.id
  JOIN accounts ON accounts.id = accountId
  JOIN staff ON staff.id = handlerId
  LEFT JOIN accountItems ON accountItems.id = accountItemId
  LEFT JOIN clients ON clients.id = clientId
  LEFT JOIN trades ON businessSn = ordersSn
  WHERE kind = 'quickReceipt'`

const readReceipt = (db: Database, receiptSn: string) =>
  db.get<FastReceipt>(`${RECEIPTS} AND ordersSn = ?`, receiptSn) ?? refuse('收款单不存在')

/** For a user who takes such receipts or may look at them. */
function receiptFor({ db, user }: Call, receiptSn: string): FastReceipt {
  // Either right will do, which is why the check stands here and not in the endpoint's own single
  // right.
  const mayRead = user.can('clientFinanceManReceipt') || user.can('clientFinanceManView')
  if (!mayRead) refuse('权限不足，请联系贵公司负责人授权')
  // Reading first means that an unknown number is refused as such. The scope is then checked on
  // the document itself, so having the right does not open receipts outside what the user may
  // view.
  const receipt = readReceipt(db, receiptSn)
  checkMayView(user.scope, readDocument(db, receiptSn))
  return receipt
}

function check(
  db: Database,
  { amount, accountId, accountItem, clientId, payType }: FastReceiptRequest,
) {
  if (checkAmount(db, amount) <= 0) refuse('收款金额必须大于0')
  if (!['cash', 'barpay', 'pos'].includes(payType)) refuse('收款方式不正确')
  if (payType === 'barpay' && !readSetting(db, 'barpayAppOpen')) refuse('尚未开通扫码收款')
  const account = 'SELECT 1 FROM accounts WHERE id = ? AND status = 1 AND name != ?'
  // The balance account is refused in the same words as a disabled or unknown one.
  if (!db.get(account, accountId, BALANCE_ACCOUNT)) refuse('结算账户不可用，请重新选择')
  const item = 'SELECT 1 FROM accountItems WHERE id = ? AND isEnable'
  if (accountItem && !db.get(item, accountItem)) refuse('账目类型不存在或已停用')
  // A client of 0 counts as none: it is not looked up here, and takeReceipt stores null for it.
  if (clientId && !findClient(db, clientId)) refuse('客户不存在')
}

/** Cash is booked at once. Otherwise the receipt is a draft until its trade is paid. */
export function takeReceipt(db: Database, request: FastReceiptRequest, actor: Actor): FastReceipt {
  check(db, request)
  const { amount, accountId, payType, closeTradeSn } = request
  // closeTradeSn names the trade of an attempt that this receipt is to replace.
  const earlier = db.get<TradeRow>('SELECT * FROM trades WHERE tradeSn = ?', closeTradeSn ?? '')
  // The customer may have paid while the new attempt was being made. Refusing here, before
  // anything is booked, keeps the same money from being taken twice.
  if (earlier?.tradeStatus === 'success') refuse('上一次收款刚刚支付成功，请核对后再收款')
  // The waiting trade is closed before the new one starts, so the customer cannot still pay the
  // old one as well.
  if (earlier?.tradeStatus === 'wait') closeTrade(db, earlier, '交易已关闭')

  const id = bookDocument(
    db,
    {
      kind: 'quickReceipt',
      state: payType === 'cash' ? STATE.booked : STATE.draft,
      clientId: request.clientId || null,
      accountItemId: request.accountItem ?? null,
      needAmount: amount,
      remark: request.remark ?? '',
      payments: [{ accountId, amount, payType }],
    },
    actor,
  )
  const document = readDocument(db, id)
  // The trade is started for a document that already exists, so booking has to come first.
  if (payType !== 'cash') startTrade(db, document, 0, request.authCode ?? '')
  // Reading again after the trade has started puts its number and present status into the reply.
  return readReceipt(db, document.ordersSn)
}

function listReceipts(call: Call) {
  const { input } = call
  // A cash receipt has no tradeStatus, and NULL != 'close' is not true, so without coalesce cash
  // would vanish from the list. An account that is not chosen is compared with itself and lets all
  // through. The CASE folds the online ways into one, so a trade paid by wxpayScanPay is found
  // under barpay.
  const sql = `${RECEIPTS} AND coalesce(tradeStatus, '') != 'close' AND ${IN_PERIOD}
    AND ${within(call.user.scope.view, 'documents.storeId')}
    AND (:clientId IS NULL OR clientId = :clientId) AND (NOT :clientIsNull OR clientId IS NULL)
    AND accountId = coalesce(:accountId, accountId)
    AND (:accountItem IS NULL OR accountItemId = :accountItem)
    AND :mainPayType IN ('', CASE coalesce(trades.payType, 'cash')
      WHEN 'cash' THEN 'cash' WHEN 'pos' THEN 'pos' ELSE 'barpay' END)
    ORDER BY businessTime DESC, documents.id DESC`
  return readPage<FastReceipt>(call, sql, {
    ...readPeriod(input),
    clientId: input.number('clientId'),
    clientIsNull: input.flag('clientIsNull'),
    accountId: input.number('accountId'),
    accountItem: input.number('accountItem'),
    mainPayType: input.text('mainPayType'),
  })
}

/**
 * The values agree with each other: 12 + 24.5 is 36.5, and month 0 is January, as in the receipt's
 * number. 02:30 UTC is 10:30 in China.
 */
const SAMPLE: FastReceipt = {
  receiptSn: 'KS2601050001',
  createTime: Date.UTC(2026, 0, 5, 2, 30),
  amount: 36.5,
  payType: 'wxpayScanPay',
  tradeSn: 'T20260105000001',
  accountName: '微信收款',
  handlerName: '店员',
  remark: '12+24.5',
}

/**
 * The QR code's address and the page that answers it share this path, so they cannot drift apart.
 */
const NOTICE_ACCOUNT_PATH = '/share/notice-account'

export const quickReceiptsArea: Area = {
  /** The first is too old to be refunded, and the last waits for its money. */
  seed(db) {
    // The samples pass through check like any other request, so barpay must be switched on and the
    // account usable by the time they are seeded.
    const paid = {
      accountId: SETTLEMENT_ACCOUNTS.wechat.id,
      accountItem: ACCOUNT_ITEM.sales,
      authCode: PAY_CODES.paid,
    }
    for (const [daysAgo, amount, remark] of [
      [35, 58, '散装糖果'],
      [3, 26.5, '12+14.5'],
    ] as const) {
      // The time given with the actor dates the document. The trade is dated separately below, so
      // that both lie equally far back.
      const time = Date.now() - daysAgo * DAY
      const { tradeSn } = takeReceipt(
        db,
        { ...paid, payType: 'barpay', amount, remark },
        { id: ACCOUNTS.owner.id, time },
      )
      // Only the times change here, and the proxy account's triggers watch the two statuses, so
      // the income is not recorded again.
      db.run(
        'UPDATE trades SET createTime = ?, updateTime = ? WHERE tradeSn = ?',
        time,
        time,
        tradeSn,
      )
    }
    // The next question about it finds that the client has paid.
    const late = { ...paid, payType: 'barpay', authCode: PAY_CODES.paidAfterWaiting } as const
    const time = Date.now() - 2 * HOUR
    const { tradeSn } = takeReceipt(
      db,
      { ...late, amount: 42, remark: '稍后付款' },
      { id: ACCOUNTS.owner.id, time },
    )
    // The trade gets the document's time too, two hours ago.
    const waiting = { pollsLeft: 0, createTime: time, updateTime: time, tradeSn }
    db.run(
      `UPDATE trades SET pollsLeft = :pollsLeft, createTime = :createTime, updateTime = :updateTime
       WHERE tradeSn = :tradeSn`,
      waiting,
    )
  },

  prints: [
    {
      orderType: OrderType.fastReceiptOrder,
      name: '快速收款单',
      isServerBuilt: false,
      fields: {
        receiptSn: '单号',
        createTime: '日期',
        clientName: '客户',
        handlerName: '经手人',
        payType: '收款方式',
        accountName: '结算账户',
        tradeSn: '交易单号',
        amount: '收款金额',
        totalAmountCN: '大写金额',
        remark: '单据备注',
        printTime: '打印时间',
      },
      sample: { name: 'fastReceiptOrder', reply: ok({ fastReceiptVO: SAMPLE }) },
      // Printing reads through receiptFor, so it asks for the same rights and scope as opening the
      // receipt.
      layOut: (context, call, { orderSn }) =>
        fastReceiptOrderPrintData(context, receiptFor(call, orderSn)),
    },
  ],

  endpoints: [
    endpoint(
      '/admin/inner/pay/saveFastReceipt.ac',
      'clientFinanceManReceipt',
      ({ db, input, user }) => {
        const request = input.jsonWith<FastReceiptRequest>(
          {
            amount: 'number',
            accountId: 'number',
            accountItem: 'number',
            clientId: 'number',
            payType: 'text',
            remark: 'text',
            authCode: 'text',
            closeTradeSn: 'text',
          },
          'amount',
          'payType',
        )
        return ok({ fastReceiptVO: takeReceipt(db, request, user) })
      },
    ),

    endpoint('/admin/inner/pay/getFastReceipt.ac', (call) =>
      ok({ fastReceiptVO: receiptFor(call, call.input.text('receiptSn')) }),
    ),

    endpoint('/admin/inner/pay/fastReceiptListJSON.ac', 'clientFinanceManView', listReceipts),

    // Nobody follows the notice account here.
    endpoint('/push/wx/user/zel/getWechatUser.ac', () => ok([])),
    endpoint('/push/wechat/zel/getTemporaryQRcodeTicket.ac', ({ origin }) =>
      ok({ url: origin + NOTICE_ACCOUNT_PATH }),
    ),
    openEndpoint(NOTICE_ACCOUNT_PATH, () =>
      renderHelpPage({
        title: '微信通知',
        introduction: '二维码可以正常识别。',
        sections: {
          关注公众号: ['正式环境中，用微信扫这个码会关注通知公众号。试用环境不发送微信通知。'],
        },
      }),
    ),
  ],
}

/** A client who owes nothing is offered a deposit, any other a receipt. */
export function balanceTexts(balance: number) {
  const isDeposit = balance <= 0
  return {
    isDeposit,
    receiptContent: isDeposit ? '充值' : '收款',
    balanceContent: isDeposit ? '当前余额' : '总欠款',
  }
}

/** The balance as it is shown: what it is in its label, and the amount without a sign. */
export function balanceFigure(balance?: number) {
  if (balance === undefined) return { label: '总欠款', owed: false }
  const label = balanceTexts(balance).balanceContent
  return { label, amount: Math.abs(balance), owed: balance > 0 }
}

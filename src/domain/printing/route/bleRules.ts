export interface BlePrinterRule {
  name: string
  /** False: the printer's name need only contain `name`. */
  isNameEqual?: boolean
  isShow?: boolean
  isUseBle?: boolean
  isGetPrintCommandType?: boolean
}

/** What the first rule that knows a printer's name says of it. */
export function checkBlePrinter(
  rules: readonly BlePrinterRule[],
  printerName: string | undefined,
  checkType: 'isShow' | 'isUseBle' | 'isGetPrintCommandType',
): boolean {
  if (!printerName) return false
  const rule = rules.find(({ name, isNameEqual }) =>
    isNameEqual ? printerName === name : printerName.includes(name),
  )
  return !!rule?.[checkType]
}

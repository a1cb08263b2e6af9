import { scanCode } from '@/foundation/services'

/** Words that find goods or orders. A scan only fills them in. */
export const searchedText = <Key extends string>(key: Key) =>
  ({
    kind: 'text',
    key,
    label: '搜索',
    placeholder: '商品名称/货号/条码/单号',
    scan: () => scanCode(),
  }) as const

export const DELIVERY_TYPES = [
  { value: 1, text: '快递配送' },
  { value: 2, text: '到店自提' },
]

interface Offered {
  /** Each value followed by a semicolon, in the order of ticking. */
  showDeliveryType: string
  /** 0 both, 1 only express, 2 only picked up. None ticked counts as 1. */
  deliveryType: number
}

type Shown = { showDeliveryType?: string | null }

export const offeredTypes = ({ showDeliveryType }: Shown) =>
  (showDeliveryType ?? '').split(';').filter(Boolean).map(Number)

function withDeliveryTypes(types: readonly number[]): Offered {
  const showDeliveryType = types.map((type) => `${type};`).join('')
  if (types.length === 2) return { showDeliveryType, deliveryType: 0 }
  return { showDeliveryType, deliveryType: types[0] ?? 1 }
}

export function toggleDeliveryType(offered: Shown, type: number): Offered {
  const types = offeredTypes(offered)
  return withDeliveryTypes(
    types.includes(type) ? types.filter((other) => other !== type) : [...types, type],
  )
}

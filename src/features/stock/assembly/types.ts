import type { OrderState } from '@/domain/documents/types'

export const ASSEMBLY_TYPE = { assemble: 1, disassemble: 2 } as const
export type AssemblyType = (typeof ASSEMBLY_TYPE)[keyof typeof ASSEMBLY_TYPE]

/** A line's `type`. */
export const SIDE = { kit: 1, component: 2 } as const

export interface AssemblyHeader {
  ordersSn: string
  ordersType: AssemblyType
  status: OrderState
  depotId: number
  depotName: string
  businessTime: number
  remark: string
  handlerName: string
  optimisticLockVersion?: number
}

/** As a save sends it, in main units. */
export interface SentAssemblyLine {
  goodsSn: string
  quantity: number
  /** With four places. */
  unitCost: string
  totalCost: number
  type: number
}

export interface AssemblyLine extends Pick<SentAssemblyLine, 'goodsSn' | 'quantity' | 'type'> {
  goodsId: number
  name: string
  specs: string
  unit: string
  /** Only for a user who may see purchase prices. */
  unitCost?: number
}

export interface AssemblyOrder {
  order: AssemblyHeader
  goodsGroup: AssemblyLine[]
}

/** A row of the list names the kit. */
export interface AssemblyRow extends AssemblyHeader {
  goodsName: string
  quantity: number
  unit: string
}

export interface AssemblySave extends Pick<
  AssemblyHeader,
  'ordersType' | 'depotId' | 'businessTime' | 'remark'
> {
  /** Of the draft that is saved again. */
  ordersSn?: string
  optimisticLockVersion?: number
  assemblyGoods: SentAssemblyLine
  subGoods: SentAssemblyLine[]
}

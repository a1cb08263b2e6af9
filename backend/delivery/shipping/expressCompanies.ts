/*
 * Lists the carriers that companies and express orders refer to by id. Those ids are stored in
 * their rows, so an entry must keep its own.
 */
import type { ExpressCompany } from '@/domain/documents/delivery/types'

/**
 * The kdnCode is given only where it differs, as YD does from YUNDA.
 */
const carrier = (id: number, name: string, code: string, kdnCode = code) => ({
  id,
  name,
  logisticsName: name,
  logisticsCompanyCode: code,
  cainiaoCode: code,
  kdnCode,
})

/** The platform's list, which is the same for every shop. */
export const EXPRESS_COMPANIES: Required<ExpressCompany>[] = [
  carrier(1, '顺丰速运', 'SF'),
  carrier(2, '中通快递', 'ZTO'),
  carrier(3, '圆通速递', 'YTO'),
  carrier(4, '韵达快递', 'YUNDA', 'YD'),
  carrier(5, '申通快递', 'STO'),
  carrier(6, '邮政快递包裹', 'POSTB', 'YZPY'),
  carrier(7, '德邦快递', 'DBKD', 'DBL'),
  carrier(8, '极兔速递', 'HTKY', 'JTSD'),
  carrier(9, '安能物流', 'ANE'),
]

export const expressCompanyOf = (id: number | null | undefined) =>
  EXPRESS_COMPANIES.find((company) => company.id === id)

/*
 * Describes what a barcode look-up returns and how barcodes are configured, separately for a goods
 * item and for its SKUs.
 */
import type { Flag } from './index'

/** What the public barcode base knows of a code. */
export interface BarcodeInfo {
  goodName: string
  spec: string
  barcode: string
  brand?: string
  img?: string
  imgList?: string[]
}

/**
 * Any field may be absent, and the two codes may also be null.
 */
export interface BarcodeConfig {
  id?: number
  cid?: number
  optimisticLockVersion?: number
  barcodeType?: string
  status?: Flag
  factoryCode?: string | null
  startCode?: string | null
  limitFlag?: number
}

export interface BarcodeRules {
  spuBarcodeConfigVO: BarcodeConfig
  skuBarcodeConfigVO: BarcodeConfig
}

import type { Ref } from 'vue'

export interface ScannerRow {
  address: string
  name: string
  isConnected: boolean
  /** Connects the scanner, or disconnects it when it is connected. */
  toggle(): Promise<void>
}

/** The scanners of one kind that are nearby. */
export interface ScannerList {
  rows: Readonly<Ref<ScannerRow[]>>
  search(): Promise<void>
  stop(): void
}

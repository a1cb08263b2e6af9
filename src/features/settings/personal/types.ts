export type PushFlags = Record<'storeInPush' | 'storeOutPush' | 'shopPostReportView', boolean>

declare module '@/foundation/core/serverConfig' {
  interface BusinessConfig {
    defaultPackageUsed?: number
  }
}

import { onScopeDispose, watch } from 'vue'
import { AppContext } from '@/core/appContext'
import { isRecord, localStore } from '@/core/keyValueStore'
import type { OrderLine } from '@/saleMultilineSelectGoodsModule/rules/types'
import type { SaleClient, SaleOrder } from '../types'
import type { EditedHeader } from './types'

const WRITE_DELAY_MS = 400

/** An unsaved order as the device keeps it. */
export interface Backup {
  saleClient: SaleClient
  goodsGroup: OrderLine[]
  header: EditedHeader
  /** The saved order that these are changes to. */
  saved?: Pick<SaleOrder, 'ordersSn' | 'optimisticLockVersion'>
}

const isBackup = (value: unknown): value is Backup =>
  isRecord(value) &&
  isRecord(value.saleClient) &&
  isRecord(value.header) &&
  Array.isArray(value.goodsGroup) &&
  value.goodsGroup.every((line) => isRecord(line) && Array.isArray(line.categoryIds))

/** Where the device keeps the signed-in user's unsaved order, and the key of its open save. */
export function backupPlace() {
  const { cid, id } = AppContext.mainUserInfo ?? {}
  const key = `backUpGoodsData_${cid}_${id}`
  return {
    ticketKey: `${key}_save`,
    read: () => localStore.getJson(key, isBackup),
    write: (backup: Backup) => localStore.setJson(key, backup),
    clear: () => localStore.remove(key),
  }
}

export type BackupPlace = ReturnType<typeof backupPlace>

/**
 * Writes `unsaved` to the device soon after `changes` has changed. It clears only a backup that is
 * its own: an empty editor leaves that of an earlier order alone.
 */
export function useBackup(
  place: BackupPlace,
  changes: () => unknown,
  unsaved: () => Backup | undefined,
) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let isOwner = false

  function dataBackUp() {
    clearTimeout(timer)
    timer = undefined
    const backup = unsaved()
    if (backup) place.write(backup)
    else if (isOwner) place.clear()
    isOwner = backup !== undefined
  }

  // The timer is not restarted, or a run of quick scans would keep all of them off the device.
  watch(changes, () => (timer ??= setTimeout(dataBackUp, WRITE_DELAY_MS)), { immediate: true })

  const flush = () => timer !== undefined && dataBackUp()
  window.addEventListener('pagehide', flush)
  document.addEventListener('visibilitychange', flush)
  onScopeDispose(() => {
    flush()
    window.removeEventListener('pagehide', flush)
    document.removeEventListener('visibilitychange', flush)
  })

  return { dataBackUp }
}

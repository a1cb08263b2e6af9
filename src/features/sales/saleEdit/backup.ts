import { onScopeDispose, watch } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { isRecord, localStore } from '@/foundation/core/keyValueStore'
import { uniqueArray } from '@/foundation/core/collections/collections'
import { toastShow } from '@/foundation/platform'
import type { OrderLine } from '@/domain/lines/rules/types'
import type { SaleOrder } from '../types'
import type { Opening } from './types'

const WRITE_DELAY_MS = 400
const TICKET_SUFFIX = '_save'

type Entered = Pick<Opening, 'saleClient' | 'header' | 'promotions' | 'payments' | 'pictures'>

/** An unsaved order as the device keeps it. */
export interface Backup extends Entered {
  goodsGroup: readonly OrderLine[]
  keptAt: number
  /** The saved order that these are changes to. */
  saved?: Pick<SaleOrder, 'ordersSn' | 'optimisticLockVersion'>
}

const isBackup = (value: unknown): value is Backup =>
  isRecord(value) &&
  [value.saleClient, value.header, value.promotions].every(isRecord) &&
  [value.payments, value.pictures].every(Array.isArray) &&
  Array.isArray(value.goodsGroup) &&
  value.goodsGroup.every((line) => isRecord(line) && Array.isArray(line.categoryIds))

// Lines are never changed in place, so a long order turns only its new lines into text.
const lineTexts = new WeakMap<OrderLine, string>()

function textOfLine(line: OrderLine): string {
  const text = lineTexts.get(line) ?? JSON.stringify(line)
  lineTexts.set(line, text)
  return text
}

function textOfBackup({ goodsGroup, ...rest }: Backup): string {
  return `{"goodsGroup":[${goodsGroup.map(textOfLine).join()}],${JSON.stringify(rest).slice(1)}`
}

/** The places of the editors that are open. Every other place was left by one that was cut off. */
const keysInUse = new Set<string>()
let lastStamp = 0

function keyPrefix(): string {
  const { cid, id } = AppContext.mainUserInfo ?? {}
  return `backUpGoodsData_${cid}_${id}_`
}

/** Where the device keeps one unsaved order, and the key of its open save. */
function backupPlace(key: string) {
  const ticketKey = key + TICKET_SUFFIX
  return {
    key,
    ticketKey,
    read: () => localStore.getJson(key, isBackup),
    write: (backup: Backup) => localStore.set(key, textOfBackup(backup)),
    /** An open save stays, so that the next editor finds out what became of it. */
    clear: () => localStore.remove(key),
    forget: () => [key, ticketKey].forEach(localStore.remove),
  }
}

export type BackupPlace = ReturnType<typeof backupPlace>

/** Each order has a place of its own, so that none overwrites another. */
export function newBackupPlace(): BackupPlace {
  lastStamp = Math.max(lastStamp + 1, Date.now())
  return backupPlace(keyPrefix() + lastStamp)
}

/** What the signed-in user's earlier editors have left on the device, the newest first. */
export function leftBackupPlaces(): BackupPlace[] {
  const keys = localStore
    .keys()
    .filter((key) => key.startsWith(keyPrefix()))
    .map((key) => key.replace(TICKET_SUFFIX, ''))
    .filter((key) => !keysInUse.has(key))
  return uniqueArray(keys).sort().reverse().map(backupPlace)
}

/** Holds the place, and writes `unsaved` there soon after `changes` has changed. */
export function useBackup(
  place: BackupPlace,
  changes: () => unknown,
  unsaved: () => Backup | undefined,
) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let isKept = true

  function dataBackUp() {
    clearTimeout(timer)
    timer = undefined
    const backup = unsaved()
    if (!backup) return place.clear()
    const wasKept = isKept
    isKept = place.write(backup)
    if (wasKept && !isKept) toastShow('本机存储空间不足，单据无法自动备份，请及时保存')
  }

  // The timer is not restarted, or a run of quick scans would keep all of them off the device.
  watch(changes, () => (timer ??= setTimeout(dataBackUp, WRITE_DELAY_MS)), { immediate: true })

  const flush = () => timer !== undefined && dataBackUp()
  keysInUse.add(place.key)
  window.addEventListener('pagehide', flush)
  document.addEventListener('visibilitychange', flush)
  onScopeDispose(() => {
    flush()
    keysInUse.delete(place.key)
    window.removeEventListener('pagehide', flush)
    document.removeEventListener('visibilitychange', flush)
  })

  return { dataBackUp }
}

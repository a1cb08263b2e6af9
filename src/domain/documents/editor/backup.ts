import { onScopeDispose, reactive, watch } from 'vue'
import { newSaveKey, type SaveKeys } from '@/foundation/core/http'
import { isRecord } from '@/foundation/core/keyValueStore'
import { keyFor } from '@/foundation/core/remembered'
import { lastingStore } from '@/foundation/core/lastingStore'
import { parseJson } from '@/foundation/core/text/texts'
import { toastShow } from '@/foundation/platform'
import type { OrderLine } from '@/domain/lines/rules/types'
import type { WipeZero } from '../rules/wipeZero'
import type { Opening, SavedDocument } from './types'

const WRITE_DELAY_MS = 400

/** An unsaved document as the device keeps it. `Own` is what its kind adds, such as the client. */
export interface Backup<Own extends object = object> extends Pick<
  Opening,
  'header' | 'paying' | 'pictures'
> {
  /** Empty where only an open save is kept, so that the next editor finds out what became of it. */
  goodsGroup: readonly OrderLine[]
  own: Own
  /** The party's name, by which the user tells one backup from another. */
  partyName: string
  keptAt: number
  /** The saved document that these are changes to. */
  saved?: SavedDocument
  /** The editor ended without knowing what became of a scan or card payment: it may be paid. */
  isCharged?: boolean
}

type Kept = Backup & { keys: SaveKeys }

const isKept = (value: unknown): value is Kept =>
  isRecord(value) &&
  [value.keys, value.header, value.own].every(isRecord) &&
  Array.isArray(value.pictures) &&
  Array.isArray(value.goodsGroup) &&
  value.goodsGroup.every((line) => isRecord(line) && Array.isArray(line.categoryIds))

/** The version before this one kept the wipe-zero as a bare amount, and what was due beside the payments. */
type Former = Omit<Kept, 'header'> & {
  header: Omit<Kept['header'], 'wipeZero'> & { wipeZero?: WipeZero | number }
  due?: number
}

function inPresentForm({ due, header, paying, ...left }: Former): Kept {
  const { wipeZero: set, ...others } = header
  const wipeZero: WipeZero | undefined = typeof set === 'number' ? { amount: set, by: 'user' } : set
  return {
    ...left,
    header: { ...others, wipeZero },
    paying: paying && Object.assign({ due }, paying),
  }
}

// Lines are never changed in place, so a long order turns only its new lines into text.
const lineTexts = new WeakMap<OrderLine, string>()

function textOfLine(line: OrderLine): string {
  const text = lineTexts.get(line) ?? JSON.stringify(line)
  lineTexts.set(line, text)
  return text
}

function textOfBackup({ goodsGroup, ...rest }: Kept): string {
  return `{"goodsGroup":[${goodsGroup.map(textOfLine).join()}],${JSON.stringify(rest).slice(1)}`
}

/** The places of the editors that are open. Every other place was left by one that was cut off. */
const placesInUse = new Set<string>()
let lastStamp = 0

const prefixOf = (backupName: string) => `${keyFor('userInCompany', `${backupName}_`)}_`

/**
 * Where the device keeps one unsaved document. Its save key is in the same text from the first line
 * on, so whatever state of it reaches the disk, or a second tab, can be asked about.
 */
function backupPlace(name: string, left?: Kept) {
  const keys = reactive<SaveKeys>(left?.keys ?? { ownKey: newSaveKey(), pendingKey: undefined })
  let kept: Backup | undefined = left
  let writing = Promise.resolve(true)

  /** Tells whether there was room. */
  function write(backup: Backup): Promise<boolean> {
    kept = backup
    writing = lastingStore.set(name, textOfBackup({ ...backup, keys }))
    return writing
  }

  return {
    name,
    keys,
    read: () => kept,
    write,
    /** Without room the user has been told, and the request leaves all the same. */
    whenKept: () => writing.then(() => true),
    forget() {
      kept = undefined
      void lastingStore.remove(name)
    },
    /** The key has booked a draft. What is saved next is another matter. */
    renewKey: () => Object.assign(keys, { ownKey: newSaveKey(), pendingKey: undefined }),
  }
}

export type BackupPlace = ReturnType<typeof backupPlace>

/** Each document has a place of its own, so that none overwrites another. */
export function newBackupPlace(backupName: string): BackupPlace {
  lastStamp = Math.max(lastStamp + 1, Date.now())
  return backupPlace(prefixOf(backupName) + lastStamp)
}

/** What the signed-in user's earlier editors of a kind have left on the device, the newest first. */
export async function leftBackupPlaces(backupName: string): Promise<BackupPlace[]> {
  const texts = await lastingStore.find(prefixOf(backupName))
  const names = [...texts.keys()].filter((name) => !placesInUse.has(name))
  return names
    .sort()
    .reverse()
    .flatMap((name) => {
      const left = parseJson(texts.get(name))
      return isKept(left) ? backupPlace(name, inPresentForm(left)) : []
    })
}

/** Holds the place, and writes `unsaved` there soon after `changes` has changed. */
export function useBackup(
  place: BackupPlace,
  changes: () => unknown,
  unsaved: () => Backup | undefined,
) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let isWritten = true

  async function tellOnceOfNoRoom(writing: Promise<boolean>) {
    const wasWritten = isWritten
    isWritten = await writing
    if (wasWritten && !isWritten) toastShow('本机存储空间不足，单据无法自动备份，请及时保存')
  }

  function dataBackUp() {
    clearTimeout(timer)
    timer = undefined
    const backup = unsaved()
    if (backup) void tellOnceOfNoRoom(place.write(backup))
    else place.forget()
  }

  // The timer is not restarted, or a run of quick scans would keep all of them off the device.
  watch(changes, () => (timer ??= setTimeout(dataBackUp, WRITE_DELAY_MS)), {
    immediate: true,
  })
  watch(() => [place.keys.ownKey, place.keys.pendingKey], dataBackUp, { flush: 'sync' })

  const flush = () => timer !== undefined && dataBackUp()
  placesInUse.add(place.name)
  window.addEventListener('pagehide', flush)
  document.addEventListener('visibilitychange', flush)
  onScopeDispose(() => {
    flush()
    placesInUse.delete(place.name)
    window.removeEventListener('pagehide', flush)
    document.removeEventListener('visibilitychange', flush)
  })

  return { dataBackUp }
}

import { shallowRef } from 'vue'
import { pickStorehouseAmong } from '@/domain/company/pickers/stores'
import type { Storehouse } from '@/domain/company/types'
import { saveOrUpdateUserConfig } from '@/foundation/core/commonDataInterface'
import { ConfigDevice, userConfigRecord } from '@/foundation/core/commonDataInterface/userConfig'
import { unlessFailed } from '@/foundation/core/http'
import { isRecord } from '@/foundation/core/keyValueStore'
import { remembered } from '@/foundation/core/remembered'
import type { Named } from './types'

/** Where a screen keeps its warehouse, as an entry of the back end's list. */
interface Memory {
  read(): Record<string, unknown> | undefined
  write(entry: Record<string, unknown>): unknown
}

export const inUserConfig = (key: string): Memory => ({
  read: () => userConfigRecord(key),
  write: (entry) =>
    unlessFailed(
      saveOrUpdateUserConfig(key, entry, { device: ConfigDevice.shared, ignoreError: true }),
    ),
})

export function onDevice(key: string): Memory {
  const last = remembered(key, { for: 'device', as: isRecord })
  return { read: () => last.value, write: (entry) => (last.value = entry) }
}

interface Choice {
  offered: () => Promise<Storehouse[]>
  memory: Memory
  /** What another screen's figures were made of, null for all warehouses. It counts before the last choice. */
  handedOver?: Named | null
  offersAll?: boolean
}

/** The warehouse of a query, which starts as the one handed over or chosen last. None means all. */
export function useStorehouseChoice({ offered, memory, handedOver, offersAll = true }: Choice) {
  const { val, text } = memory.read() ?? {}
  const last = Number(val) > 0 ? { id: Number(val), name: String(text ?? '') } : undefined
  const first = handedOver === undefined ? last : (handedOver ?? undefined)
  const chosen = shallowRef<Named | undefined>(first)

  /** For each request: the warehouse may have been renamed, stopped or deleted since it was chosen. */
  async function checkedId(): Promise<number | undefined> {
    if (!chosen.value) return undefined
    const all = await offered()
    chosen.value &&= all.find(({ id }) => id === chosen.value?.id)
    return chosen.value?.id
  }

  function set(storehouse?: Named) {
    if (storehouse?.id === chosen.value?.id) return
    chosen.value = storehouse
    const { id = '', name = '请选择' } = storehouse ?? {}
    void memory.write({ id, val: id, text: name, name })
  }

  async function choose() {
    const picked = await pickStorehouseAmong(offered, { selectedId: chosen.value?.id, offersAll })
    if (picked !== undefined) set(picked ?? undefined)
  }

  return { chosen, checkedId, set, choose }
}

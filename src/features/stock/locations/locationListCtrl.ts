/*
 * Runs the list of a storehouse's locations: searching, adding, renaming, copying to another
 * storehouse and deleting. The list loads for the chosen storehouse or else the first one offered,
 * and hands that storehouse back with the page for the other actions to use. Copying and deleting
 * take any set of locations, either the ticked ones or a single one from its own menu. While
 * ticking is on, a tap toggles a row instead of opening it.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { getStockStorehouses } from '@/domain/company/api'
import { pickStorehouseAmong } from '@/domain/company/pickers/stores'
import type { Storehouse } from '@/domain/company/types'
import {
  go,
  openDialog,
  showConfirm,
  toastShow,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { promptName, showActions, usePagedList, useTicks } from '@/foundation/widgets'
import { copyLocations, deleteLocations, getLocationPage, saveLocation } from './api'
import CopyDialog from './CopyDialog.vue'
import { LOCATION_NAME_LENGTH, type StorageLocation } from './types'

const done = (text: string) => toastShow(text, { duration: 'short' })

function problemOfName(name: string) {
  // Both tests use the trimmed name, which is also what gets saved: 30 characters between two
  // spaces pass, 31 do not.
  if (!name.trim()) return '库位名称不能为空'
  return name.trim().length > LOCATION_NAME_LENGTH ? '库位名称长度不能超过30位' : undefined
}

export function useLocationList() {
  const screen = useScreen()
  const keyword = ref('')
  const chosen = shallowRef<Storehouse>()
  const list = usePagedList({
    query: () => ({ name: keyword.value, picked: chosen.value }),
    async load(page, { name, picked }) {
      const storehouse = picked ?? (await getStockStorehouses())[0]
      // With no storehouse at all the list is empty, and no location request is sent.
      const none = { rows: [], total: 0 }
      return {
        storehouse,
        ...(storehouse ? await getLocationPage(page, storehouse.id, name) : none),
      }
    },
    // Rows whose id is 0 get no key, as they would otherwise share one.
    key: (location: StorageLocation) => location.id || undefined,
  })
  // Before the user has chosen, this is the storehouse that the loaded page fell back to. It is
  // undefined until a page has brought one.
  const storehouse = computed(() => chosen.value ?? list.summary.value?.storehouse)

  const ticks = useTicks(list)
  const isTicking = ref(false)
  // Ticks from one storehouse must not reach a copy or deletion in another, so a new choice drops
  // them. Starting or ending the ticking does too.
  watch([isTicking, chosen], () => ticks.set([]))
  screen.endOnBack(
    () => isTicking.value,
    () => (isTicking.value = false),
  )

  async function chooseStorehouse() {
    const selectedId = storehouse.value?.id
    // Closing the picker without an answer puts the same value back, which does not trigger the
    // watch, so the ticks survive.
    chosen.value = (await pickStorehouseAmong(getStockStorehouses, { selectedId })) ?? chosen.value
  }

  async function name(storehouseId: number, location?: StorageLocation) {
    const isSaved = await promptName(location ? '编辑库位' : '新增库位', {
      name: location?.name,
      message: '库位名称：',
      check: problemOfName,
      async save(typed, ticket) {
        await saveLocation({ id: location?.id, name: typed.trim(), storehouseId }, ticket)
        return true
      },
    })
    if (!isSaved) return
    done(location ? '编辑成功' : '新增成功')
    await list.reload()
  }

  const copying = useSave()
  async function copy(locations: readonly StorageLocation[]) {
    if (locations.length === 0) return toastShow('请选中需要复制的库位')
    const all = await withSpinner(getStockStorehouses())
    // The storehouse on show is no target for its own locations. The first of the others is
    // preselected in the dialog.
    const storehouses = all.filter(({ id }) => id !== storehouse.value?.id)
    if (!storehouses[0]) return toastShow('没有其他仓库可以复制')
    const targetId = await openDialog(CopyDialog, { storehouses, targetId: storehouses[0].id })
    if (!targetId) return
    // Copies go by name: the request carries the target storehouse and the names, not the ids.
    const names = locations.map((location) => location.name)
    await copying.run(async (ticket) => {
      await withSpinner(copyLocations(targetId, names, ticket))
      done('复制成功')
      // Reached only when the copy went through, so a failure keeps the ticks for another try. The
      // list is not reloaded, because the copies are in another storehouse.
      isTicking.value = false
    })
  }

  const deletion = useSave()
  async function remove(locations: readonly StorageLocation[]) {
    if (locations.length === 0) return toastShow('请选中需要删除的库位')
    const question = { title: '删除库位', buttons: ['取消', '确认'], danger: true } as const
    const warning = '删除库位后，库位及其关联商品信息无法修复，请确认是否删除'
    if (!(await showConfirm(warning, question))) return
    const ids = locations.map(({ id }) => id)
    await deletion.run(async (ticket) => {
      await withSpinner(deleteLocations(ids, ticket))
      done('删除成功')
      isTicking.value = false
      await list.reload()
    })
  }

  function tap(location: StorageLocation) {
    if (isTicking.value) return ticks.toggle(location)
    return go('eventmenu.storageLocationDetail', { storageLocationItem: location })
  }

  const showMore = (location: StorageLocation) =>
    showActions([
      {
        text: '编辑',
        // A row that came without its storehouse, and so has 0, is saved under the one on show.
        run: () => name(location.storehouseId || (storehouse.value?.id ?? 0), location),
      },
      { text: '复制', run: () => copy([location]) },
      { text: '删除', danger: true, run: () => remove([location]) },
    ])

  return {
    keyword,
    storehouse,
    chooseStorehouse,
    list,
    ticks,
    isTicking,
    add: (storehouseId: number) => name(storehouseId),
    copy,
    remove,
    tap,
    showMore,
  }
}

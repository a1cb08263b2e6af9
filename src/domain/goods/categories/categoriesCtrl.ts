/*
 * Holds the category list of a picker or manager together with the actions that add, edit and
 * delete entries. Each successful change runs through reloadChanged, which raises isChanged and
 * reads the list again, so rows always comes from the server and is not patched by hand.
 */
import { computed, ref } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { defineWindow, useLoad } from '@/foundation/platform'
import { deleteEntry, showMenu, type Draft } from '@/foundation/widgets'
import { categories, getCategoryList } from '../api/dictionaries'
import type { Category } from '../types'

const openForm = defineWindow(() => import('./CategoryForm.vue'))

/** The company's categories, and the ways to change them. */
export function useCategories() {
  const load = useLoad(getCategoryList)
  const rows = computed(() => load.data.value ?? [])
  const keyword = ref('')
  const isChanged = ref(false)

  // Keeps the order of the ids and silently drops an id that has no row.
  const findAll = (ids: readonly number[]) =>
    ids.flatMap((id) => rows.value.find((row) => row.id === id) ?? [])

  async function reloadChanged() {
    // Set before the reload, so that the change stays known even if the reload fails. Nothing here
    // sets it back.
    isChanged.value = true
    await load.reload()
  }

  async function openGoodsCategory(category: Draft<Category>) {
    const saved = await openForm({ category, rows: rows.value })
    if (!saved) return undefined
    // The lookup below needs the new rows, so the reload has to finish first.
    await reloadChanged()
    // The back end does not tell a new category's id, but a name is unique below its parent.
    return rows.value.find(({ name, pid }) => name === saved.name && pid === saved.pid)
  }

  // Without a parent the searched keyword becomes the name: after a search for "茶", add() starts
  // with "茶" and pid 0, while add(12) starts with an empty name below 12.
  const add = (pid = 0) =>
    openGoodsCategory({ ...categories.blank, name: pid ? '' : keyword.value, pid })

  async function deleteGoodsCategory(category: Category) {
    const hasChildren = rows.value.some((row) => row.pid === category.id)
    const obstacle = hasChildren ? '删除失败，请先删除此分类的所有子类别！' : undefined
    if (await deleteEntry(categories, category, obstacle)) await reloadChanged()
  }

  const manage = (event: Event, category: Category) =>
    showMenu(event, [
      { text: '编辑', icon: 'edit', run: () => openGoodsCategory(category) },
      { text: '新增子分类', icon: 'plus', run: () => add(category.id) },
      { text: '删除', icon: 'delete-o', danger: true, run: () => deleteGoodsCategory(category) },
    ])

  const mayChange = getUserAccResource(categories.right)
  return { load, keyword, isChanged, mayChange, findAll, add, openGoodsCategory, manage }
}

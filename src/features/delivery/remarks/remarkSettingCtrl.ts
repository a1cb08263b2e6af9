/*
 * Edits which columns make up the remark of one kind of express order, with a preview from the
 * columns on offer. Loading fills three states: the stored record, the settings as opened, and the
 * copy that the screen changes. A save reads the record again, merges by comparing with the
 * settings as opened, and then makes the merged result the new starting point.
 */
import { computed, ref } from 'vue'
import { deepCopy, withOwnChanges } from '@/foundation/core/collections/records'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { keepBoth, toastShow, useLoad, useSave } from '@/foundation/platform'
import { getRemarkSettingDetail, saveRemark } from '../expressApi'
import { type OrderRemark, type RemarkConfig, REMARK_TYPE } from '../expressTypes'
import { previewOf, remarkConfigOf } from '../rules/remarks'

export function useRemarkSetting(type: number) {
  const isOfWaybills = type === REMARK_TYPE.waybillSetting
  const { deliveryServiceEOrderRemark, deliveryServiceOrderRemark } = ServerConfig.commonConfig
  const offered = (isOfWaybills ? deliveryServiceEOrderRemark : deliveryServiceOrderRemark) ?? []
  const config = ref<RemarkConfig>({})
  let stored: OrderRemark | undefined
  let opened: RemarkConfig = {}

  const columns = useLoad(async () => {
    stored = await getRemarkSettingDetail(type)
    opened = remarkConfigOf(stored?.config)
    // A copy, so that taps do not alter `opened`, against which the save tells what was changed
    // here.
    config.value = deepCopy(opened)
    return offered
  })

  /** The columns stand in the order in which they were chosen. */
  function selectColumn(ename: string) {
    const chosen = config.value.columns
    // The list is absent until the load is done, and when the stored text has no array of columns.
    if (!chosen) return toastShow('配置异常')
    const others = chosen.filter((name) => name !== ename)
    // From goodsName, quantity a tap on goodsName leaves quantity, and a second tap puts it at the
    // end: quantity, goodsName.
    config.value.columns = chosen.includes(ename) ? others : [...others, ename]
  }

  const { saving, run } = useSave()
  const saveRemarkSetting = () =>
    run(async (ticket) => {
      // With its present id and version. A colleague may have changed it since it was opened, too.
      stored = (await getRemarkSettingDetail(type)) ?? stored
      const sent = deepCopy(config.value)
      const whole = await keepBoth(remarkConfigOf(stored?.config), opened, sent)
      const setting = { ...stored, type, config: JSON.stringify(whole) }
      await saveRemark(setting, '备注设置保存失败,请重试', ticket)
      toastShow('备注设置保存成功', { duration: 'short' })
      opened = whole
      // With what she has tapped while it was on its way.
      config.value = withOwnChanges(deepCopy(whole), sent, config.value)
    })

  return {
    title: `${isOfWaybills ? '电子面单' : '普通快递'}备注设置`,
    columns,
    config,
    preview: computed(() => previewOf(config.value, offered)),
    saving,
    selectColumn,
    saveRemarkSetting,
  }
}

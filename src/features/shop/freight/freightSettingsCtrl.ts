/*
 * Lists the freight templates and applies them: as the default for new goods, or to all goods on
 * sale. Each change asks first and runs through the same `run`. Editing happens on another screen,
 * which is opened with a template's id or without one.
 */
import { tip } from '@/foundation/core/remembered'
import {
  go,
  showConfirm,
  toastShow,
  useSave,
  useScreen,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { showActions, usePagedList } from '@/foundation/widgets'
import { chargesByWeight, getFreightPage, setDefaultTemplet, setFreightOfAll } from '../freightApi'
import { confirmMissingWeight } from '../missingWeight'
import type { DeliveryFeeTemplet } from '../types'

const isTipShown = tip('isShowBubbleTipsBrdShippingSetCtrl', { for: 'user', closed: '1' })

export function useFreightSettings() {
  const screen = useScreen()
  const list = usePagedList({ load: getFreightPage, key: ({ id }) => id })
  // `freightApi` marks this name stale after a template is saved, deleted or made the default, so
  // the list follows changes made on the edit screen.
  screen.onStale('freightTemplets', list.refresh)
  const { run } = useSave()

  const setDefaultTemplate = (id: number) =>
    run(async () => {
      const question = '设置后，在系统内任意地方新增的商品默认使用该模板。'
      if (!(await showConfirm(question, { buttons: ['关闭', '继续设为默认模板'] }))) return
      toastShow(await withSpinner(setDefaultTemplet(id)))
      await list.refresh()
    })

  /** Without a template, they are delivered free. */
  const setDeliveryFeeTempletToAllCommodity = (templet?: DeliveryFeeTemplet) =>
    run(async () => {
      const question = '已上架商品（包括已设置了其他运费模板的商品）都将使用此运费模板?'
      // Only a template that charges by weight needs the question about missing weights. Free
      // shipping has no template and gets the plain question.
      const goesOn =
        templet && (await whileHere(chargesByWeight(templet)))
          ? await confirmMissingWeight({ isOnSale: 1 })
          : await showConfirm(question, { buttons: ['取消', '确认'] })
      if (!goesOn) return
      await withSpinner(setFreightOfAll(templet?.id))
      toastShow('设置成功！')
    })

  function showMore(templet: DeliveryFeeTemplet) {
    const { id } = templet
    // Without its id, all goods would be delivered free.
    if (!id) return undefined
    return showActions(
      [
        !templet.isDefault && { text: '设为默认模板', run: () => setDefaultTemplate(id) },
        {
          text: '应用到全部已上架商品',
          run: () => setDeliveryFeeTempletToAllCommodity(templet),
        },
      ],
      { title: templet.templetName },
    )
  }

  return {
    list,
    isTipShown,
    showMore,
    // The arrow passes no argument. Used directly as a click handler, the function would take the
    // event for a template.
    freeAll: () => setDeliveryFeeTempletToAllCommodity(),
    goEdit: ({ id }: DeliveryFeeTemplet) => id && go('eventmenu.brdFreightgEdit', { id }),
    // Without an `id` among its parameters, the edit screen starts a new template.
    addNewTemplate: () => go('eventmenu.brdFreightgEdit', { timeStamp: Date.now() }),
  }
}

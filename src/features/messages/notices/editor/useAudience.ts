/*
 * Offers the choices of who gets a notice and opens the windows in which categories, clients or
 * fans are ticked. A window starts from the selection in the form and writes its answer back to
 * the same field. Coupon notices get a shorter list of choices, without single clients.
 */
import { checkRight } from '@/foundation/platform'
import type { Option } from '@/foundation/widgets'
import { chooseClientItems } from '../../chooseClientItems'
import type { NoticeType } from '../../rules/noticeKinds'
import type { NoticeConfig } from '../../rules/notices'
import { tickEntries } from '../lists/entryList'
import { useClientList, useFansList } from '../lists/people'

/**
 * The literal type of the empty value lets this one option stand in the lists for clients and for
 * fans.
 */
const NOBODY = { value: '' as const, text: '不通知' }

const CLIENT_OPTIONS: Option<NoticeConfig['selectClientType']>[] = [
  NOBODY,
  { value: 'allClient', text: '全部客户' },
  { value: 'clienType', text: '指定客户分类' },
  { value: 'batchClient', text: '指定客户' },
]

/** Coupons are for categories. */
const COUPON_OPTIONS: typeof CLIENT_OPTIONS = [
  NOBODY,
  { value: 'allClient', text: '全部客户分类' },
  { value: 'clienType', text: '指定客户分类' },
]

const FANS_OPTIONS: Option<NoticeConfig['selectFansType']>[] = [
  NOBODY,
  { value: 'allFans', text: '全部粉丝' },
  { value: 'batchFans', text: '指定粉丝' },
]

/** Who gets a notice. */
export function useAudience(type: NoticeType, form: NoticeConfig) {
  async function openClientTypeListModal() {
    form.selectClientTypeIds =
      (await chooseClientItems(form.selectClientTypeIds)) ?? form.selectClientTypeIds
  }

  async function openClientListModal() {
    // Without the right no window opens, and the selection stays as it was.
    if (!checkRight('clientView', { toast: '没有查看客户权限,请联系管理员处理' })) return
    const selected = form.selectClientIds
    const ids = await tickEntries({ title: '选择客户', use: useClientList, selected })
    // A missing answer keeps the old selection, while an empty one clears it. Client ids are held
    // as numbers, fan ids below as texts.
    form.selectClientIds = ids?.map(Number) ?? selected
  }

  async function openFansListModal() {
    const selected = form.selectFansIds
    const ids = await tickEntries({ title: '选择粉丝', use: useFansList, selected })
    form.selectFansIds = ids?.map(String) ?? selected
  }

  return {
    clientOptions: type === 'coupon' ? COUPON_OPTIONS : CLIENT_OPTIONS,
    fansOptions: FANS_OPTIONS,
    openClientTypeListModal,
    openClientListModal,
    openFansListModal,
  }
}

/*
 * Offers the dialogs around logistics companies: choosing one, opening its editor, deleting it,
 * and choosing a carrier. The chooser takes one of two paths: electronic waybills use the full
 * list filtered here, everything else loads page by page. Adding and deleting from inside the
 * chooser reuse the same editor and delete functions that other callers can use directly.
 */
import { StatusCode } from '@/foundation/core/http'
import { joinFacts } from '@/foundation/core/text/texts'
import { go, showAlert, showConfirm, withSpinner } from '@/foundation/platform'
import { chooseOne, choosePaged } from '@/foundation/widgets'
import {
  deleteDeliveryCompany,
  getAllDeliveryCompanies,
  getDeliveryCompany,
  getDeliveryCompanyPage,
  getExpressCompanies,
} from './api'
import { type DeliveryCompany, DeliveryServiceType } from './types'

/**
 * A missing company gives false, so callers can pass the result of a lookup without checking it
 * first.
 */
export const issuesWaybills = (company?: Pick<DeliveryCompany, 'deliveryType'>) =>
  company?.deliveryType === DeliveryServiceType.cainiao

const SERVICES = new Map<number | undefined, string>([
  [DeliveryServiceType.normal, '普通物流'],
  [DeliveryServiceType.cainiao, '电子面单'],
])

export const companyNote = ({ deliveryType, logisticsCompanyName }: DeliveryCompany) =>
  joinFacts(SERVICES.get(deliveryType), logisticsCompanyName)

/** Answers when the user is back: with the company's id if she has saved it. */
export function openCompanyEditor(company?: Partial<DeliveryCompany>) {
  const { id, cainiaoCode, deliveryType } = company ?? {}
  // The promise is settled by the `onLeft` callback handed to the editor, not by the navigation,
  // which is why `go` is not awaited.
  return new Promise<number | undefined>((onLeft) => {
    void go('eventmenu.deliveryCompanyEdit', { id, cainiaoCode, deliveryType, onLeft })
  })
}

/** Asks first, and tells whether the company is gone. */
export async function removeCompany(id: number, question = '您确认删除该物流？') {
  if (!(await showConfirm(question, { buttons: ['取消', '确认'], danger: true }))) return false
  // Any status other than success counts as still there, and the user is then told that a company
  // in use cannot be deleted.
  const isGone = (await withSpinner(deleteDeliveryCompany(id))).statusCode === StatusCode.success
  await showAlert(isGone ? '删除成功' : '删除失败，不能删除已被使用的物流！')
  return isGone
}

interface CompanyChoice {
  selected?: number | null
  /** Only those that issue electronic waybills. */
  forWaybill?: boolean
  /** For a filter: companies cannot be added, changed or deleted. */
  readonly?: boolean
}

export function pickDeliveryCompany({ selected, forWaybill, readonly }: CompanyChoice = {}) {
  async function add() {
    const deliveryType = forWaybill ? DeliveryServiceType.cainiao : undefined
    const id = await openCompanyEditor({ deliveryType })
    // Leaving the editor without saving gives no id, so nothing is loaded or added.
    const added = id ? await getDeliveryCompany(id) : undefined
    // The user can switch the type inside the editor. A company saved as ordinary logistics is not
    // handed to a waybill chooser, though it remains stored.
    return forWaybill && !issuesWaybills(added) ? undefined : added
  }
  const chooser = {
    title: '物流公司',
    selected,
    key: ({ id }: DeliveryCompany) => id,
    text: ({ name }: DeliveryCompany) => name,
    note: companyNote,
    emptyText: forWaybill ? '还没有电子面单物流' : '还没有物流公司',
    ...(!readonly && {
      add,
      edit: openCompanyEditor,
      remove: ({ id }: DeliveryCompany) => removeCompany(id),
    }),
  }
  // The paged query knows only a page and a search text, so the restriction to waybill companies
  // is applied to the complete list.
  const waybillCompanies = async () => (await getAllDeliveryCompanies()).filter(issuesWaybills)
  return forWaybill
    ? chooseOne<DeliveryCompany>({ ...chooser, items: waybillCompanies })
    : choosePaged<DeliveryCompany>({ ...chooser, load: getDeliveryCompanyPage })
}

/** A carrier of the platform's list. */
export const pickExpressCompany = (selected?: number | null) =>
  chooseOne({
    title: '快递公司',
    items: getExpressCompanies,
    key: ({ id }) => id,
    // `name` is filled with '' when absent, hence `||` here: `??` would keep the empty text and
    // never reach `logisticsName`.
    text: ({ name, logisticsName }) => name || (logisticsName ?? ''),
    searchable: true,
    selected,
  })

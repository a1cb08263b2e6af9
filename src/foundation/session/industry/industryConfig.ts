import {
  AppContext,
  industryConfigDefault,
  type IndustrySwitches,
} from '@/foundation/core/appContext'
import { getDmsDocument, userConfigText } from '@/foundation/core/commonDataInterface'
import { Menu, type MenuKey } from '../menu'
import { getCertificateJSON, getCompanyConfigList } from '../api'
import { itemsOf, mergeConfigTree, type ConfigSection, type ConfigTreeItem } from './configTree'

/** The entrances that are hidden while a setting is off. */
const menuHideInfo: Record<string, MenuKey[]> = {
  shiftAndTrainAccounting: ['CHANGESHIFTS', 'TRAINRECONCILIATION'],
}

const retailHideList: MenuKey[] = ['WECHATSELFORDER']

/** The states in force for the pages that have a wholesale and a retail screen. */
export const industryRouter = {
  get saleEdit() {
    return AppContext.isRetailAttributeType ? 'eventmenu.saleEditForRetail' : 'eventmenu.saleEdit'
  },
  clientEdit: 'eventmenu.clientEdit' as const,
}

function switchesOf(items: ConfigTreeItem[]): IndustrySwitches {
  function inForce(name: keyof IndustrySwitches) {
    const item = items.find(({ configKey }) => configKey === name)
    return item?.parentResourceisShow ? Boolean(item.trueValue) : industryConfigDefault[name]
  }
  return {
    showRetailInterface: inForce('showRetailInterface'),
    showGoodsSn: inForce('showGoodsSn'),
    showPacketNumber: inForce('showPacketNumber'),
  }
}

function setRetailAttributeType(isRetail: boolean): void {
  AppContext.isRetailAttributeType = isRetail
  AppContext.noClientName = isRetail ? '散客' : '匿名客户'
  for (const key of retailHideList) Menu[key].entranceHide = isRetail
  Menu.WHOLESALEORDER.state = industryRouter.saleEdit
}

/**
 * Puts the company's industry settings in force, and gives the tree that describes them. Whoever
 * edits them is `isStrict`: the tree's defaults must not pass for values that failed to load.
 */
export async function getUserCompanyConfigList({ isStrict = false } = {}): Promise<
  ConfigSection[]
> {
  const [description, companyConfigList] = await Promise.all([
    getDmsDocument<ConfigSection[]>('industryTree'),
    getCompanyConfigList({ isStrict }),
  ])
  const tree = mergeConfigTree(description, companyConfigList)
  const items = itemsOf(tree)
  for (const { configKey, trueValue } of items) {
    for (const key of menuHideInfo[configKey] ?? []) Menu[key].entranceHide = !trueValue
  }
  AppContext.industryConfig = switchesOf(items)
  setRetailAttributeType(AppContext.industryConfig.showRetailInterface)
  return tree
}

export async function loadCertificate(): Promise<void> {
  const certificate = await getCertificateJSON(AppContext.mainCompany?.comName ?? '')
  AppContext.isShowIndustryRedBadge =
    !certificate?.industryId && userConfigText('isShowIndustryRedBadge') !== '1'
  if (!certificate) return
  AppContext.industryAttributeType = certificate.industryAttributeId
  AppContext.industryId = certificate.industryId
  AppContext.industryName = certificate.industry || '其他'
}

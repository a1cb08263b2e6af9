import {
  AppContext,
  industryConfigDefault,
  type IndustrySwitches,
} from '@/foundation/core/appContext'
import { getDmsDocument, userConfigText } from '@/foundation/core/commonDataInterface'
import { isDropped, RequestError } from '@/foundation/core/http'
import { remembered } from '@/foundation/core/remembered'
import { getCertificateJSON, getCompanyConfigList } from '../api'
import { itemsOf, mergeConfigTree, type ConfigSection, type ConfigTreeItem } from './configTree'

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
}

function obey(tree: ConfigSection[]): void {
  AppContext.industryConfig = switchesOf(itemsOf(tree))
  setRetailAttributeType(AppContext.industryConfig.showRetailInterface)
}

const isTree = (value: unknown): value is ConfigSection[] => Array.isArray(value)

/** What was last in force for this user on this device. */
const keptTree = remembered('industryTree', { for: 'userOrVisitor', as: isTree })

/** Until the newest tree has come. Tells whether this device has an earlier one. */
export function obeyKeptTree(): boolean {
  const tree = keptTree.value
  if (tree) obey(tree)
  return tree !== undefined
}

/** The maker seldom changes the tree, so the last one does where his server does not answer. */
async function readTree(): Promise<ConfigSection[]> {
  try {
    const tree = await getDmsDocument<unknown>('industryTree')
    if (isTree(tree)) return tree
    throw new RequestError('badReply')
  } catch (error) {
    const kept = isDropped(error) ? undefined : keptTree.value
    if (kept) return kept
    throw error
  }
}

/**
 * Puts the company's industry settings in force, and gives the tree that describes them. Whoever
 * edits them is `isStrict`: the tree's defaults must not pass for values that failed to load.
 */
export async function getUserCompanyConfigList({ isStrict = false } = {}): Promise<
  ConfigSection[]
> {
  const [description, companyConfigList] = await Promise.all([
    readTree(),
    getCompanyConfigList({ isStrict }),
  ])
  // Without the company's values, the tree's defaults are no more than a guess.
  const isKnown = companyConfigList.length > 0
  const tree = (!isKnown && keptTree.value) || mergeConfigTree(description, companyConfigList)
  obey(tree)
  if (isKnown) keptTree.value = tree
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

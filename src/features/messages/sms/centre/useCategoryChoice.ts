import { computed, shallowRef, type ShallowRef } from 'vue'
import { showAlert } from '@/foundation/platform'
import type { SmsCategory, SmsDocument, SmsModule } from '../types'

/** The last module is for campaigns, which nothing sends by itself. */
const campaignModule = ({ module }: SmsDocument) =>
  module.smsModalList[module.smsModalList.length - 1]

export const automaticModules = ({ module }: SmsDocument) => module.smsModalList.slice(0, -1)

const CAMPAIGNS = '活动营销'
export const isForCampaigns = ({ name }: SmsModule) => name === CAMPAIGNS

interface Start {
  module?: SmsModule
  /** Chosen at first, also when it is not open yet. */
  categoryId?: number
}

/** A module and one of its categories. What the service does not offer yet cannot be chosen. */
export function useCategoryChoice(
  document: SmsDocument,
  { modules, start }: { modules: readonly SmsModule[]; start: Start },
) {
  const { smsModalList, smsCategoryList } = document.module
  const categoriesOf = (module: SmsModule | undefined): SmsCategory[] =>
    (smsCategoryList[smsModalList.findIndex(({ id }) => id === module?.id)] ?? []).flatMap(
      ({ lists }) => lists,
    )
  const firstOf = (choices: SmsCategory[], id?: number) =>
    choices.find((category) => category.id === id) ?? choices.find(({ isOpen }) => isOpen)

  const first = start.module ?? modules[1] ?? modules[0]
  const module = shallowRef(first)
  const category = shallowRef(firstOf(categoriesOf(first), start.categoryId))
  const categories = computed(() => categoriesOf(module.value))

  function take<Choice extends { isOpen: boolean }>(
    chosen: ShallowRef<Choice | undefined>,
    choice: Choice,
  ): boolean {
    if (choice.isOpen) chosen.value = choice
    else void showAlert('暂未开通，敬请期待')
    return choice.isOpen
  }

  return {
    modules,
    module,
    categories,
    category,
    choiceCategory: (choice: SmsCategory) => take(category, choice),
    choiceModule(choice: SmsModule) {
      if (take(module, choice)) category.value = firstOf(categories.value)
    },
  }
}

export type CategoryChoice = ReturnType<typeof useCategoryChoice>

/** The category with which a campaign begins that another screen has started. */
const STARTED_CAMPAIGN = 2

export function useCampaignChoice(document: SmsDocument, { isStarted = false } = {}) {
  const module = campaignModule(document)
  const group = document.module.smsCategoryList[document.module.smsModalList.length - 1]?.[0]
  const categoryId = isStarted ? group?.lists[STARTED_CAMPAIGN]?.id : undefined
  return useCategoryChoice(document, {
    modules: module ? [module] : [],
    start: { module, categoryId },
  })
}

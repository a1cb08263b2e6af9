import { checkRight, defineWindow } from '@/foundation/platform'

const openEditor = defineWindow(() => import('./crowdEdit/CrowdEdit.vue'))

/** The rules of a crowd, or of a new one. Answers what became of it once it was saved or deleted. */
export const openCrowdEdit = async (crowdRulesId?: number) =>
  checkRight('marketingcenterEdit', { alert: '无编辑人群权限，请联系贵公司负责人授权' })
    ? openEditor({ crowdRulesId })
    : undefined

/*
 * Keeps the one report that the feedback screen edits, checks it and sends it. The report's type
 * decides which side of the screen is active, general feedback or the consultant, and with it
 * which types are offered and whether the consultant's name is looked up. Saving checks the report
 * first and the phone number second, sends it with the ticket from `run`, empties it and opens the
 * list.
 */
import { computed, reactive, watch } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { isValidCellPhoneNo } from '@/foundation/core/text/validation'
import { go, toastShow, useSave, useScreen } from '@/foundation/platform'
import { addPictures } from '@/foundation/services'
import { useForm } from '@/foundation/widgets'
import { getMyCounselorInfo, myCounselorInfo } from '../help/consultant'
import { sendReport } from './api'
import { FEEDBACK_TYPES, isAboutConsultant, problemOf } from './reports'
import type { FeedbackType, Report } from './types'

/**
 * Each call builds a new picture array, so a fresh report never shares one with an earlier report.
 * Type, contact and consultant's name are left out and therefore survive a sent report.
 */
const blank = (): Pick<Report, 'feedback' | 'starRating' | 'lstFeedbackUrl'> => ({
  feedback: '',
  starRating: 0,
  lstFeedbackUrl: [],
})

const tell = (problem: string) => toastShow(problem, { duration: 'short', position: 'center' })

export function useFeedback() {
  // The screen tells its own problems: in a form that is never checked, the fields stay silent.
  useForm()
  const { params } = useScreen<'eventmenu.feedback'>()
  // The screen's parameters come last and win over the defaults, so a caller can open the
  // consultant side by passing a type.
  const report = reactive<Report>({
    ...blank(),
    type: 'ERROR',
    contact: AppContext.mainUserInfo?.cellphone ?? '',
    counselorName: '',
    ...params,
  })
  const isComplaint = computed(() => isAboutConsultant(report.type))
  const { saving, run } = useSave()

  async function nameConsultant() {
    await getMyCounselorInfo()
    // A name that is already there, such as one from the parameters, is kept.
    report.counselorName ||= myCounselorInfo.value.counselorName ?? ''
  }
  // `immediate` covers a screen that opens on a consultant type, where no change would set off the
  // watcher.
  watch(isComplaint, (is) => is && nameConsultant(), { immediate: true })

  function saveFeedback() {
    const problem = problemOf(report)
    if (problem) return tell(problem)
    if (!isValidCellPhoneNo(report.contact)) {
      report.contact = ''
      return tell('请输入正确的手机号码')
    }
    return run(async (ticket) => {
      // A refused report stays filled in, so the user can send it again.
      if (!(await sendReport(report, ticket))) return toastShow('意见反馈异常！')
      toastShow('意见反馈成功，谢谢您,我们会继续努力！', { duration: 'short' })
      // Coming back from the list, she must not send the same report again.
      Object.assign(report, blank())
      await go('eventmenu.feedbackList')
    })
  }

  async function choosePhoto() {
    // At most one picture is added per call, and none when the list comes back empty.
    const [picture] = await addPictures({ module: 'feedback', max: 1, albumText: '从相册选择' })
    if (picture) report.lstFeedbackUrl.push(picture.url)
  }

  return {
    report,
    isComplaint,
    types: computed(() =>
      (Object.keys(FEEDBACK_TYPES) as FeedbackType[]).filter(
        (type) => isAboutConsultant(type) === isComplaint.value,
      ),
    ),
    saving,
    saveFeedback,
    choosePhoto,
    // Switches sides: from a consultant type to ERROR, from the others to consultantComplaint.
    // Text, stars, pictures and contact are emptied, while the consultant's name stays.
    goFeedback() {
      const type = isComplaint.value ? 'ERROR' : 'consultantComplaint'
      Object.assign(report, blank(), { type, contact: '' })
    },
  }
}

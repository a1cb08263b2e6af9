import { computed, reactive, ref } from 'vue'
import { dealAreaCode } from '@/foundation/core/places/diallingCodes'
import { isValidCellPhoneNo } from '@/foundation/core/text/validation'
import { useSmsCountdown } from '@/foundation/services/verification/useSmsCountdown'

/** A number that one screen hands to the next. */
export interface PhonePre {
  pre: string | null
  areaCode: string | null
  cellphone: string | null
}

/** The number and its code, for a `PhoneForm`. `restingText` labels the button that asks for it. */
export function usePhoneForm(restingText: () => string, handed?: PhonePre | null) {
  const validatePhone = reactive({
    cellphone: handed?.cellphone ?? '',
    /** Empty for the mainland. */
    pre: handed?.pre ?? '',
    smsCode: '',
  })
  const countdown = useSmsCountdown()
  const showSMSCodeValidate = ref(false)

  return reactive({
    validatePhone,
    countdown,
    showSMSCodeValidate,
    areaCode: computed(() => dealAreaCode(validatePhone.pre)),
    isValid: computed(() => isValidCellPhoneNo(validatePhone.cellphone, validatePhone.pre, true)),
    getMessageText: computed(() => (countdown.isRunning ? countdown.text : restingText())),
    getSubmitCellphone: () => validatePhone.pre + validatePhone.cellphone,
    codeWasSent() {
      showSMSCodeValidate.value = true
      countdown.start()
    },
  })
}

export type PhoneFormState = ReturnType<typeof usePhoneForm>

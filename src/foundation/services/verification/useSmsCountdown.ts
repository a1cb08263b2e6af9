import { computed, onScopeDispose, reactive, ref } from 'vue'

const WAIT_SECONDS = 60

/** The wait before another SMS code may be asked for, with the label of its button. */
export function useSmsCountdown(restingText = '获取短信验证码') {
  const secondsLeft = ref<number>()
  let timer: ReturnType<typeof setInterval> | undefined

  function stop() {
    clearInterval(timer)
    secondsLeft.value = undefined
  }

  function start() {
    stop()
    const startedAt = Date.now()
    secondsLeft.value = WAIT_SECONDS
    // By the clock: the timer rests while the user reads her message in another app.
    timer = setInterval(() => {
      secondsLeft.value = WAIT_SECONDS - Math.round((Date.now() - startedAt) / 1000)
      if (secondsLeft.value < 0) stop()
    }, 1000)
  }

  onScopeDispose(stop)
  const isRunning = computed(() => secondsLeft.value !== undefined)
  const text = computed(() => (isRunning.value ? `${secondsLeft.value}秒后重新获取` : restingText))
  return reactive({ text, isRunning, start })
}

import { onMounted, onScopeDispose, ref, type Ref } from 'vue'

/** Whether the element has been in sight yet. The first releases of iOS 12 cannot tell: there it has. */
export function useWasSeen(element: Readonly<Ref<Element | null>>) {
  const wasSeen = ref(!window.IntersectionObserver)
  const observer = wasSeen.value
    ? undefined
    : new IntersectionObserver(
        (seen) => (wasSeen.value ||= seen.some((each) => each.isIntersecting)),
      )
  onMounted(() => element.value && observer?.observe(element.value))
  onScopeDispose(() => observer?.disconnect())
  return wasSeen
}

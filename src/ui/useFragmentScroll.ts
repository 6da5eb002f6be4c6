import { ref, useTemplateRef, watch, type Ref } from 'vue'
import { useRoute } from 'vue-router'

function decodeFragment(hash: string): string | null {
  try {
    return decodeURIComponent(hash.slice(1))
  } catch {
    return null // typed by hand or cut off on the way
  }
}

/** Brings the section that the address names to the top of the view. Gives the element that has it. */
export function useFragmentScroll(
  articleName: string,
  content: Readonly<Ref<string>> = ref(''),
): Readonly<Ref<HTMLElement | null>> {
  const route = useRoute()
  const article = useTemplateRef<HTMLElement>(articleName)

  watch(
    [content, () => route.hash, article],
    async () => {
      const { hash } = route
      if (!hash || !article.value) return
      // The router first takes a new page to its top, in the steps that end the rendering.
      await new Promise(requestAnimationFrame)
      if (route.hash !== hash) return
      const id = decodeFragment(hash)
      const section = id && document.getElementById(id)
      if (section && article.value?.contains(section)) section.scrollIntoView({ block: 'start' })
    },
    { flush: 'post', immediate: true },
  )
  return article
}

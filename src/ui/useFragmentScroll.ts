import { ref, useTemplateRef, watch, type Ref } from 'vue'
import { useRoute } from 'vue-router'

function decodeFragment(hash: string): string | null {
  try {
    return decodeURIComponent(hash.slice(1))
  } catch {
    return null // the fragment is no valid URI encoding
  }
}

/** Scrolls to the section named by the URL fragment. Returns the ref for the element that contains it. */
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
      // Wait a frame: after rendering a new page, the router scrolls it to the top.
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

import { openInNativeBrowser } from '@/core/nativeBrowser'
import { getAppOrigin } from '@/core/settings'

/**
 * Opens our own pages over the application where a link asks for a new tab, as the offer's beside a form:
 * iPhones open none for them, and Android would replace the form.
 */
export function openOwnPagesOver(): void {
  document.addEventListener('click', (event) => {
    const { target, defaultPrevented } = event
    const link = target instanceof Element && target.closest<HTMLAnchorElement>('a[target=_blank]')
    if (!link || defaultPrevented || !link.href.startsWith(`${location.origin}/`)) return
    event.preventDefault()
    void openInNativeBrowser(link.href.replace(location.origin, getAppOrigin()))
  })
}

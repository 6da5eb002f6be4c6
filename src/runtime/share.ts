import { copyLinkToClipboard } from '@/ui/clipboard'

interface SharedLink {
  url: string
  title: string
  text: string
}

/** Opens the device's own sheet. Whoever closes it again has changed their mind: that is no failure. */
export async function shareUrl(link: SharedLink): Promise<void> {
  if (!('share' in navigator)) {
    await copyLinkToClipboard(link.url)
    return
  }
  try {
    await navigator.share(link)
  } catch (error) {
    if (!(error instanceof DOMException && error.name === 'AbortError')) throw error
  }
}

import { copyLinkToClipboard } from '@/ui/clipboard'

interface SharedLink {
  url: string
  title: string
  text: string
}

export interface ShareableFile {
  blob: Blob
  filename: string
  mimeType: string
  title?: string
  text?: string
}

/** Whoever closes the device's own sheet again has changed their mind: that is no failure. */
const isCancelled = (error: unknown): boolean =>
  error instanceof Error &&
  (error.name === 'AbortError' || /cancel|AbortError/i.test(error.message))

export async function shareUrl(link: SharedLink): Promise<void> {
  if (!('share' in navigator)) {
    await copyLinkToClipboard(link.url)
    return
  }
  try {
    await navigator.share(link)
  } catch (error) {
    if (!isCancelled(error)) throw error
  }
}

/** Some browsers read a file only a while after the press. */
const DOWNLOAD_START = 40_000

export function exportFile({ blob, filename }: ShareableFile): void {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(blob)
  link.download = filename
  link.click()
  setTimeout(() => URL.revokeObjectURL(link.href), DOWNLOAD_START)
}

/** Where nothing can be shared, the file is saved instead. */
export async function shareFile(
  file: ShareableFile,
): Promise<'shared' | 'cancelled' | 'downloaded'> {
  const { blob, filename, mimeType: type, title, text } = file
  const files = [new File([blob], filename, { type })]
  if ('canShare' in navigator && navigator.canShare({ files })) {
    try {
      await navigator.share({ files, title, text })
      return 'shared'
    } catch (error) {
      if (isCancelled(error)) return 'cancelled'
    }
  }
  exportFile(file)
  return 'downloaded'
}

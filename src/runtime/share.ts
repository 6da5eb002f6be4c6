import { copyLinkToClipboard } from '@/ui/clipboard'
import { toast } from '@/ui/toast'

export interface SharedLink {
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

/** "saved": in the phone's gallery. */
export type Outcome = 'shared' | 'cancelled' | 'saved' | 'downloaded'

/** Sharing in native shells. `shareUrl` may reject when the user cancels. */
export interface NativeShare {
  shareUrl: (link: SharedLink) => Promise<unknown>
  shareFile: (file: ShareableFile) => Promise<Outcome>
  exportFile: (file: ShareableFile) => Promise<Outcome>
}

let shell: NativeShare | undefined

/** Called by start-up in native shells. */
export function provideNativeShare(share: NativeShare): void {
  shell = share
}

/** Closing the device's share sheet isn't a failure. */
const isCancelled = (error: unknown): boolean =>
  error instanceof Error &&
  (error.name === 'AbortError' || /cancel|AbortError/i.test(error.message))

export async function shareUrl(link: SharedLink): Promise<void> {
  try {
    if (shell) await shell.shareUrl(link)
    else if ('share' in navigator) await navigator.share(link)
    else await copyLinkToClipboard(link.url)
  } catch (error) {
    if (!isCancelled(error)) throw error
  }
}

/** Milliseconds before the file's address is revoked: some browsers start reading it late. */
const DOWNLOAD_START = 40_000

function download({ blob, filename }: ShareableFile): 'downloaded' {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(blob)
  link.download = filename
  link.click()
  setTimeout(() => URL.revokeObjectURL(link.href), DOWNLOAD_START)
  return 'downloaded'
}

const SAVED = { saved: 'Сохранено в Галерею', shared: 'Файл передан', downloaded: 'Файл скачан' }

/** Saves the file outside of the application, and says where it went. */
export async function exportFile(file: ShareableFile): Promise<void> {
  const outcome = shell ? await shell.exportFile(file) : download(file)
  if (outcome !== 'cancelled') toast.success(SAVED[outcome])
}

/** Downloads the file if the browser can't share it. */
export async function shareFile(file: ShareableFile): Promise<Outcome> {
  if (shell) return shell.shareFile(file)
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
  return download(file)
}

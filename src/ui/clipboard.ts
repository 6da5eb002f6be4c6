import { toast } from './toast'

/** Copies the link and shows a toast; resolves to false on failure. */
export async function copyLinkToClipboard(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text)
  } catch {
    toast.error('Не удалось скопировать ссылку')
    return false
  }
  toast.success('Ссылка скопирована')
  return true
}

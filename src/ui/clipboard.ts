import { toast } from './toast'

/** Tells the user how it went, and the caller too. */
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

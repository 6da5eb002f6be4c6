import { ApiError, getErrorMessage } from '@/core/errors'
import { getIdentitySignal } from '@/core/identityChange'
import { toast } from '@/ui/toast'

import type { TemplateHeader } from './header'

/** Toasts that offer to save a template's name and settings again, by template id. */
const offers = new Map<string, string>()
let count = 0

/** Closes the toast when a newer header is being saved, so that the older one can't be sent after it. */
export function withdrawOffer(templateId: string): void {
  const toastId = offers.get(templateId)
  if (toastId) toast.dismiss(toastId)
  offers.delete(templateId)
}

/** Shows a toast with a retry button, for a header that couldn't be saved while its page was left. */
export function offerToSaveAgain(
  templateId: string,
  { name }: TemplateHeader,
  error: unknown,
  save: () => unknown,
): void {
  // A new id, since the former toast may still be fading out.
  const toastId = `unsaved-header-${++count}`
  const title = `«${name}»`
  offers.set(templateId, toastId)
  toast.error('Не удалось сохранить программу', {
    id: toastId,
    // A refusal's text may say what to correct.
    description: error instanceof ApiError ? getErrorMessage(error, title) : title,
    duration: Infinity,
    action: { label: 'Повторить', onClick: () => void save() },
  })
  getIdentitySignal().addEventListener('abort', () => withdrawOffer(templateId), { once: true })
}

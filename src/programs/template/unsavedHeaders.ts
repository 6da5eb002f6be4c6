import { ApiError, getErrorMessage } from '@/core/errors'
import { getIdentitySignal } from '@/core/identityChange'
import { toast } from '@/ui/toast'

import type { TemplateHeader } from './header'

/** The toasts that tell of headers left unsaved, by template. */
const offers = new Map<string, string>()
let count = 0

/** A newer header is on its way: the older one must not follow it. */
export function withdrawOffer(templateId: string): void {
  const toastId = offers.get(templateId)
  if (toastId) toast.dismiss(toastId)
  offers.delete(templateId)
}

/** For a header that failed when nobody was left on its page to try again. */
export function offerToSaveAgain(
  templateId: string,
  { name }: TemplateHeader,
  error: unknown,
  save: () => unknown,
): void {
  // A name of its own: the one before may still be on its way out.
  const toastId = `unsaved-header-${++count}`
  const title = `«${name}»`
  offers.set(templateId, toastId)
  toast.error('Не удалось сохранить программу', {
    id: toastId,
    // A refusal may say what to mend.
    description: error instanceof ApiError ? getErrorMessage(error, title) : title,
    duration: Infinity,
    action: { label: 'Повторить', onClick: () => void save() },
  })
  getIdentitySignal().addEventListener('abort', () => withdrawOffer(templateId), { once: true })
}

/*
 * Creates a template and guards against a second copy when the answer to the first request was
 * lost. A network failure stores the input and the time of sending; the next attempt with equal
 * input first searches the newest answers of the service for a match and sends only if there is
 * none.
 */
import { useQueryClient } from '@tanstack/vue-query'

import { isNetworkFailure } from '@/core/errors'
import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { NewTemplate } from '@/domain/programRequests'

import { templatesApi } from '../templatesApi'

/** How far the clocks of this device and of the service may be apart. */
const CLOCK_DIFFERENCE = 10 * 60_000

/** Gives the new template's id. */
export function useTemplateCreation() {
  const queryClient = useQueryClient()
  /** The answer was lost, and perhaps not the work. */
  let unanswered: { template: string; sentAt: number } | undefined

  const wasOpened = (id: string): boolean =>
    queryClient.getQueryData(queryKeys.programs.templateDetail(id)) !== undefined

  async function findCreated(template: NewTemplate): Promise<string | undefined> {
    // Without a lost answer the left side is undefined and never equals the string, so an ordinary
    // creation makes no extra request.
    if (unanswered?.template !== JSON.stringify(template)) return undefined
    // A request sent at 12:00 accepts templates created after 11:50 by the service's clock.
    const since = unanswered.sentAt - CLOCK_DIFFERENCE
    const { items } = await templatesApi.getTemplates({ page: 1, pageSize: 10 })
    return items.find(
      ({ id, name, createdOnUtc }) =>
        name === template.name.trim() && Date.parse(createdOnUtc) > since && !wasOpened(id),
    )?.id
  }

  return useWrite(
    async (template: NewTemplate) => {
      const created = await findCreated(template)
      if (created) return created
      // Taken before the request, since the work may be done long before the failure is noticed.
      const sentAt = Date.now()
      try {
        return await templatesApi.createTemplate(template)
      } catch (error) {
        // Other errors are not remembered, so they cause no search on the next attempt.
        if (isNetworkFailure(error)) unanswered = { template: JSON.stringify(template), sentAt }
        throw error
      }
    },
    () => [queryKeys.programs.all()],
    'Не удалось сохранить программу',
  )
}

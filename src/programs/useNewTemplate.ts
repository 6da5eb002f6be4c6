import { useQueryClient } from '@tanstack/vue-query'

import { isNetworkFailure } from '@/core/errors'
import { queryKeys } from '@/core/queryKeys'

import { templatesApi } from './templatesApi'

/** How far the clocks of this device and of the service may be apart. */
const CLOCK_DIFFERENCE = 10 * 60_000

/**
 * Creates templates and gives their ids. When an answer was lost, perhaps the work wasn't: the template
 * is looked for before the same one is sent again.
 */
export function useNewTemplate() {
  const queryClient = useQueryClient()
  const answeredIds = new Set<string>()
  let unanswered: { template: string; sentAt: number } | undefined

  const isKnown = (id: string): boolean =>
    answeredIds.has(id) ||
    queryClient.getQueryData(queryKeys.programs.templateDetail(id)) !== undefined

  async function findCreated(name: string, sentAt: number): Promise<string | undefined> {
    const { items } = await templatesApi.getTemplates({ page: 1, pageSize: 10 })
    return items.find(
      (template) =>
        template.name === name.trim() &&
        Date.parse(template.createdOnUtc) > sentAt - CLOCK_DIFFERENCE &&
        !isKnown(template.id),
    )?.id
  }

  async function send(template: string, create: () => Promise<string>): Promise<string> {
    const sentAt = Date.now()
    try {
      return await create()
    } catch (error) {
      if (isNetworkFailure(error)) unanswered = { template, sentAt }
      throw error
    }
  }

  return async function createOnce<Template extends { name: string }>(
    template: Template,
    create: (template: Template) => Promise<string>,
  ): Promise<string> {
    const content = JSON.stringify(template)
    const found =
      unanswered?.template === content
        ? await findCreated(template.name, unanswered.sentAt)
        : undefined
    const id = found ?? (await send(content, () => create(template)))
    answeredIds.add(id)
    unanswered = undefined
    return id
  }
}

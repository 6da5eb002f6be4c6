import { useQueryClient } from '@tanstack/vue-query'

import { createOnce } from '@/core/lostAnswers'
import { queryKeys } from '@/core/queryKeys'
import type { TemplateSummary } from '@/domain/program'
import type { Page } from '@/domain/programRequests'

import { templatesApi } from './templatesApi'

/** The allowed difference between the clocks of the device and the service, in milliseconds. */
const CLOCK_DIFFERENCE = 10 * 60_000

const { list, templateDetail } = queryKeys.programs
const LISTS = list({}).slice(0, -1) // the start of the lists' keys, without filters

/** Creates templates. After a lost answer, the new template is found by its name among the unknown ones. */
export function useNewTemplate<Template extends { name: string }>(
  create: (template: Template) => Promise<string>,
): (template: Template) => Promise<string> {
  const queryClient = useQueryClient()
  const answeredIds = new Set<string>()

  const listSeen = (): string[] =>
    queryClient
      .getQueriesData<Page<TemplateSummary>>({ queryKey: LISTS })
      .flatMap(([, page]) => page?.items.map(({ id }) => id) ?? [])

  const createIt = createOnce<Template, { sentAt: number; seenIds: string[] }, string>({
    toKey: (template) => JSON.stringify(template),
    remember: () => ({ sentAt: Date.now(), seenIds: [...listSeen(), ...answeredIds] }),
    send: create,
    async find({ name }, { sentAt, seenIds }) {
      const { items } = await templatesApi.getTemplates({ page: 1, pageSize: 10 })
      return items.find(
        (template) =>
          template.name === name.trim() &&
          Date.parse(template.createdOnUtc) > sentAt - CLOCK_DIFFERENCE &&
          !seenIds.includes(template.id) &&
          queryClient.getQueryData(templateDetail(template.id)) === undefined,
      )?.id
    },
  })

  return async (template) => {
    const id = await createIt(template)
    answeredIds.add(id)
    return id
  }
}

/*
 * Supplies createRecord with what it needs to send a template and to recognise it among others:
 * the templates known from cached lists, a fresh list, and a comparison. The caller provides the
 * request and the expected outline, so different ways of making a template can share this.
 */
import { useQueryClient } from '@tanstack/vue-query'

import { isSame } from '@/core/isSame'
import { createRecord } from '@/core/newRecords'
import { queryKeys } from '@/core/queryKeys'
import type { ProgramTemplate, TemplateSummary } from '@/domain/program'
import type { Page } from '@/domain/programRequests'

import { outline } from './newPrograms'
import { templatesApi } from './templatesApi'

/**
 * Dropping the last element makes the key a prefix, which matches cached lists whatever their
 * filters are.
 */
const LISTS = queryKeys.programs.list({}).slice(0, -1) // the start of the lists' keys, without filters

interface NewTemplate<Input> {
  send: (input: Input) => Promise<string>
  /** What `outline` returns for the days that the template will have. */
  outlineDays: (input: Input) => unknown
  /**
   * If left out, settings are not compared, and name and days decide alone.
   */
  hasSettings?: (template: ProgramTemplate, input: Input) => boolean
}

/** Creates a template exactly once, and resolves to its id. */
export function useNewTemplate<Input extends { name: string }>({
  send,
  outlineDays,
  hasSettings = () => true,
}: NewTemplate<Input>): (input: Input) => Promise<string> {
  const queryClient = useQueryClient()

  return createRecord({
    // Gathers the templates of all matching lists; a list without data yet adds none.
    listKnown: () =>
      queryClient
        .getQueriesData<Page<TemplateSummary>>({ queryKey: LISTS })
        .flatMap(([, page]) => page?.items ?? []),
    send: (input: Input) => send(input),
    list: async () => (await templatesApi.getTemplates({ page: 1, pageSize: 10 })).items,
    // The name is compared first, trimmed on the input's side, so " Сила " fits "Сила" and other
    // names cost no request. Only then are the template and the expected days fetched side by
    // side. A template deleted in the meantime is no match.
    async isIt({ id, name }, input) {
      if (name !== input.name.trim()) return false
      const [template, days] = await Promise.all([
        templatesApi.readTemplate(id),
        outlineDays(input),
      ])
      return template !== null && hasSettings(template, input) && isSame(outline(template), days)
    },
  })
}

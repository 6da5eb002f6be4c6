import { useQueryClient, type QueryKey } from '@tanstack/vue-query'
import { computed, ref } from 'vue'

import { readForPress } from '@/core/readForPress'

import { toast } from '../toast'
import { useForm } from '../useForm'
import type { LeaveQuestion } from '../useUnsavedInput'
import { useWayToList } from './useWayToList'

const QUESTION: LeaveQuestion = {
  title: 'Выйти без сохранения?',
  description: 'Изменения в шаблоне ещё не сохранены. При выходе они будут потеряны.',
  confirmText: 'Выйти без сохранения',
  cancelText: 'Продолжить редактирование',
}

interface TemplateRules<Template, Values> {
  /** Undefined for a new template. */
  getTemplate: () => Template | undefined
  toValues: (template?: Template) => Values
  /** Removes empty rows before saving. */
  tidy: (values: Values) => Values
  findFaults: (values: Values) => Partial<Record<keyof Values, string>>
  /** Removes values that are needed only by the form, for comparisons with the stored template. */
  toContent?: (values: Values) => unknown
  create: (values: Values) => Promise<unknown>
  update: (id: string, values: Values) => Promise<unknown>
  /** The key of the query that reads a template. */
  toKey: (id: string) => QueryKey
  listName: string
  texts: { created: string; saved: string }
}

/**
 * The form of a template editor. Newer answers of the service replace its values until something is typed.
 */
export function useTemplateForm<Template extends { id: string }, Values extends object>({
  getTemplate,
  toValues,
  tidy,
  findFaults,
  toContent,
  create,
  update,
  toKey,
  listName,
  texts,
}: TemplateRules<Template, Values>) {
  const isNew = getTemplate() === undefined

  function save(values: Values): Promise<unknown> {
    const template = getTemplate()
    return template ? update(template.id, values) : create(values)
  }

  const queryClient = useQueryClient()

  async function readStored(): Promise<Values | undefined> {
    const { id } = getTemplate() ?? {}
    const stored = id && (await readForPress<Template | null>(queryClient, { queryKey: toKey(id) }))
    return stored ? toValues(stored) : undefined
  }

  const form = useForm({
    begin: () => toValues(getTemplate()),
    findFaults,
    readStored: isNew ? undefined : readStored,
    save,
    question: QUESTION,
  })
  form.follow(getTemplate, toContent)
  const { values } = form
  /** True until the list is open: meanwhile, another press would create a second template. */
  const isCreated = ref(false)
  const isSaving = computed(() => form.isSaving.value || isCreated.value)
  const goBack = useWayToList(listName)

  async function submit(event: Event): Promise<void> {
    if (isSaving.value) return
    values.value = tidy(values.value)
    if (!(await form.submit(event))) return
    isCreated.value = isNew
    toast.success(isNew ? texts.created : texts.saved)
    if (isNew) goBack()
  }

  return { ...form, isNew, isSaving, submit, goBack }
}

import { ref } from 'vue'

import { useCreation, type ListQuery } from '@/core/useCreation'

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
  /** The list of templates, in which a new one is looked for after a lost answer. */
  useList: () => ListQuery<string>
  listName: string
  texts: {
    created: string
    saved: string
    /** The message when a new template couldn't be created; failed changes have a message of their own. */
    notCreated?: string
  }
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
  useList,
  listName,
  texts,
}: TemplateRules<Template, Values>) {
  const isNew = getTemplate() === undefined
  const creation = isNew ? useCreation(useList(), finishCreation, texts.notCreated) : undefined

  function save(values: Values): Promise<unknown> | undefined {
    const template = getTemplate()
    return template ? update(template.id, values) : creation?.create(() => create(values))
  }

  const form = useForm({
    begin: () => toValues(getTemplate()),
    findFaults,
    save,
    question: QUESTION,
  })
  form.follow(getTemplate, toContent)
  const { values, isSaving } = form
  const goBack = useWayToList(listName)

  async function submit(event: Event): Promise<void> {
    if (isSaving.value) return
    values.value = tidy(values.value)
    if (await form.submit(event)) finish(isNew ? texts.created : texts.saved)
  }

  function finish(text: string): void {
    toast.success(text)
    if (isNew) goBack()
  }

  /** Finishes a creation that succeeded although its answer was lost. */
  function finishCreation(): void {
    form.restart()
    finish(texts.created)
  }

  return { ...form, isNew, isInDoubt: creation?.isInDoubt ?? ref(false), submit, goBack }
}

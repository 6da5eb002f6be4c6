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
  /** None while it is still to be created. */
  getTemplate: () => Template | undefined
  toValues: (template?: Template) => Values
  /** Without the rows that nobody has filled in. */
  tidy: (values: Values) => Values
  findFaults: (values: Values) => Partial<Record<keyof Values, string>>
  /** Without what the form merely remembers. */
  toContent?: (values: Values) => unknown
  create: (values: Values) => Promise<unknown>
  update: (id: string, values: Values) => Promise<unknown>
  /** Shows a new one, also when the answer to its creation was lost. */
  useList: () => ListQuery<string>
  listName: string
  texts: {
    created: string
    saved: string
    /** For a new one: that changes were not saved, their write tells. */
    notCreated?: string
  }
}

/** What is typed into a template. As long as that is nothing, newer answers take its place. */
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

  /** It has been done, although the answer was lost. */
  function finishCreation(): void {
    form.restart()
    finish(texts.created)
  }

  return { ...form, isNew, isInDoubt: creation?.isInDoubt ?? ref(false), submit, goBack }
}

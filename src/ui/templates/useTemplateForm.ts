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
  save: (values: Values) => Promise<unknown>
  listName: string
  texts: { created: string; saved: string }
}

/** What is typed into a template. As long as that is nothing, newer answers take its place. */
export function useTemplateForm<Template, Values extends object>({
  getTemplate,
  toValues,
  tidy,
  findFaults,
  save,
  listName,
  texts,
}: TemplateRules<Template, Values>) {
  const begin = () => toValues(getTemplate())
  const form = useForm({ begin, findFaults, save, question: QUESTION })
  const { values, isSaving } = form
  const isNew = getTemplate() === undefined
  const goBack = useWayToList(listName)
  form.follow(getTemplate)

  async function submit(event: Event): Promise<void> {
    if (isSaving.value) return
    values.value = tidy(values.value)
    if (!(await form.submit(event))) return
    toast.success(isNew ? texts.created : texts.saved)
    if (isNew) goBack()
  }

  /** A creation whose answer was lost has been done all the same. */
  function finishCreation(): void {
    form.restart()
    toast.success(texts.created)
    goBack()
  }

  return { ...form, isNew, submit, goBack, finishCreation }
}

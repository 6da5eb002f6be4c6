/*
 * Runs useForm, FormDialog, FormField and ConfirmDialog together in a browser, from typing to
 * saving, closing or leaving the page. The tests drive one small client form through refs and a
 * mocked save function at module level, and hasUnsafeWork tells whether typed text would be lost.
 * The last two tests put forms below a router, where a navigation has to wait for the answer to
 * the question.
 */
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { defineComponent, h, KeepAlive, ref, watch } from 'vue'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'

import { hasUnsafeWork } from '@/core/unsafeWork'

import { ConfirmDialog } from './confirm'
import FormDialog from './FormDialog.vue'
import FormField from './FormField.vue'
import Input from './Input.vue'
import { useForm } from './useForm'

const button = (name: string) => page.getByRole('button', { name, exact: true })
const field = (name: string) => page.getByRole('textbox', { name })
const dialog = page.getByRole('dialog', { name: 'Новый клиент' })
const question = page.getByRole('alertdialog', { name: 'Закрыть без сохранения?' })

const save = vi.fn<(values: object) => Promise<void>>()
/**
 * These refs live outside the component, so a test can reopen the dialog or change its mode after
 * rendering. Their values carry over from one test to the next.
 */
const open = ref(true)
const keepsDraft = ref(false)

/** A form with a required name and an optional weight. */
const ClientForm = defineComponent(() => {
  const form = useForm({
    begin: () => ({ name: '', weight: '' }),
    // An empty weight passes because Number('') is 0, while 'много' becomes NaN, for which the
    // comparison is false.
    findFaults: ({ name, weight }) => ({
      name: name ? undefined : 'Введите имя',
      weight: Number(weight) >= 0 ? undefined : 'Введите число',
    }),
    save,
  })
  const { values, errors } = form
  const textField = (name: keyof typeof values.value, label: string) =>
    h(
      FormField,
      { label, hint: 'Видите только вы', error: errors.value[name] },
      {
        // The slot's props are spread onto the input, which is how the field's label, hint and
        // error reach the control.
        default: ({ field }: { field: object }) =>
          h(Input, {
            ...field,
            modelValue: values.value[name],
            'onUpdate:modelValue': (text) => (values.value[name] = String(text)),
          }),
      },
    )
  return () => [
    h(
      FormDialog,
      {
        form,
        title: 'Новый клиент',
        submitLabel: 'Добавить',
        open: open.value,
        keepsDraft: keepsDraft.value,
        'onUpdate:open': (isOpen: boolean) => (open.value = isOpen),
      },
      () => [textField('name', 'Имя'), textField('weight', 'Вес')],
    ),
    h(ConfirmDialog),
  ]
})

async function openForm() {
  // An earlier test may have closed the dialog, which leaves the shared ref false.
  open.value = true
  await page.viewport(1280, 800)
  await render(ClientForm)
  await expect.element(field('Имя')).toHaveFocus()
}

test('the first wrong field gets the focus, and nobody is blamed before', async () => {
  await openForm()
  // Two faults exist now, an empty name and a weight that isn't a number, yet no message may show
  // before the first submit.
  await field('Вес').fill('много')
  await expect.element(page.getByText('Введите число')).not.toBeInTheDocument()
  await button('Добавить').click()
  await expect.element(field('Имя')).toHaveFocus()
  await expect.element(field('Имя')).toHaveAccessibleDescription('Введите имя Видите только вы')
  await field('Имя').fill('Анна')
  // The error goes as soon as the name is filled in, without another submit; the hint remains.
  await expect.element(field('Имя')).toHaveAccessibleDescription('Видите только вы')
  // The name is valid by now, so this submit has to lead to the weight, the only fault left.
  await userEvent.keyboard('{Enter}')
  await expect.element(field('Вес')).toHaveFocus()
  expect(save).not.toHaveBeenCalled()
})

test('a form stays while it is being saved and when that fails, and closes once it is saved', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  let refuse: (error: Error) => void = () => {}
  // The promise executor runs at once, so refuse already holds the reject function and the test
  // decides when saving fails. Only the first call gets this promise; the second attempt uses the
  // mock's default result.
  save.mockReturnValueOnce(new Promise((_, reject) => (refuse = reject)))
  await openForm()
  await field('Имя').fill('Анна')
  await userEvent.keyboard('{Enter}')
  await vi.waitFor(() => expect(save).toHaveBeenCalled())
  // While saving is under way, Escape must not close the form, Enter must not submit again and
  // typing must not change the name. The checks after the refusal prove all three.
  await userEvent.keyboard('{Escape}{Enter}и Пётр')
  // A pattern is used here because button() matches the exact name, which may differ while saving.
  await expect.element(page.getByRole('button', { name: /Добавить/ })).toBeDisabled()
  refuse(new Error('409'))
  await expect.element(button('Добавить')).toBeEnabled()
  await expect.element(field('Имя')).toHaveValue('Анна')
  await expect.element(question).not.toBeInTheDocument()
  // After the failure the text exists only in the form, so it must still count as unsafe.
  expect(hasUnsafeWork()).toBe(true)

  await button('Добавить').click()
  await expect.element(dialog).not.toBeInTheDocument()
  expect(save.mock.calls).toEqual([[{ name: 'Анна', weight: '' }], [{ name: 'Анна', weight: '' }]])
  expect(hasUnsafeWork()).toBe(false)
})

test('a press too many, while the dialog goes away, makes no second record', async () => {
  // Saving ends in a later task, as a real request would, instead of at once.
  save.mockImplementation(() => new Promise((resolve) => setTimeout(resolve)))
  await openForm()
  await field('Имя').fill('Анна')
  // The element is looked up now because the watcher needs it when the dialog is already closing.
  const form = document.querySelector('form')
  // With flush 'post' the callback runs after the rendering that follows the change of open. It
  // submits the form once more at that moment, like a second press during the closing.
  const stop = watch(open, () => form?.requestSubmit(), { flush: 'post' })
  await userEvent.keyboard('{Enter}')
  await expect.element(dialog).not.toBeInTheDocument()
  stop()
  expect(save).toHaveBeenCalledOnce()
})

test('typed text is given up only on purpose, and the next opening starts afresh', async () => {
  await openForm()
  await field('Имя').fill('Анна')
  await userEvent.keyboard('{Escape}')
  // The focus starts on the button that returns to the form, so a hasty Enter loses nothing.
  await expect.element(button('Вернуться')).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  await expect.element(field('Имя')).toHaveValue('Анна')
  await button('Отмена').click()
  await question.getByRole('button', { name: 'Закрыть' }).click()
  await expect.element(dialog).not.toBeInTheDocument()
  expect(hasUnsafeWork()).toBe(false)

  open.value = true
  await expect.element(field('Имя')).toHaveValue('')
  // Nothing was typed since the reopening, so Escape closes the dialog without a question.
  await userEvent.keyboard('{Escape}')
  await expect.element(dialog).not.toBeInTheDocument()
})

test('a kept draft is there again; it holds up nobody after "Отмена", unlike after Escape', async () => {
  // With a kept draft, closing asks no question, since the text is there again at the next
  // opening.
  keepsDraft.value = true
  await openForm()
  await field('Имя').fill('Анна')
  await button('Отмена').click()
  await expect.element(dialog).not.toBeInTheDocument()
  // "Отмена" keeps the draft but no longer counts it as unsafe. Reopening makes it count again,
  // and it goes on counting after Escape.
  expect(hasUnsafeWork()).toBe(false)

  open.value = true
  await expect.element(field('Имя')).toHaveValue('Анна')
  expect(hasUnsafeWork()).toBe(true)
  await userEvent.keyboard('{Escape}')
  await expect.element(dialog).not.toBeInTheDocument()
  expect(hasUnsafeWork()).toBe(true)
  // The ref is shared, so the following tests need the default back.
  keepsDraft.value = false
})

test('another page or another record waits for the answer, a tab of the page does not', async () => {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/clients/:id', component: ClientForm },
      { path: '/', component: { render: () => h('h1', 'Главная') } },
    ],
  })
  open.value = true
  await router.push('/clients/1')
  await render(RouterView, { global: { plugins: [router] } })
  await field('Имя').fill('Анна')
  // Only the query changes, so no question may appear; this await would otherwise never end, as
  // nobody answers.
  await router.push('/clients/1?tab=food')
  for (const address of ['/clients/2', '/']) {
    // The navigation isn't awaited yet, because it settles only after the question has been
    // answered. '/clients/2' stays on the same route with another record, while '/' leaves the
    // route.
    const left = router.push(address)
    await button('Вернуться').click()
    await left
    expect(router.currentRoute.value.fullPath).toBe('/clients/1?tab=food')
  }
  const left = router.push('/')
  await question.getByRole('button', { name: 'Закрыть' }).click()
  await left
  await expect.element(page.getByText('Главная')).toBeVisible()
})

test('what was typed in a part of the page that is out of sight counts as well', async () => {
  const isShown = ref(true)
  const Part = defineComponent(() => {
    // This form is used without a FormDialog, so the guard against leaving has to come from
    // useForm itself.
    const { values } = useForm({ begin: () => ({ name: '' }), save })
    return () =>
      h(Input, {
        modelValue: values.value.name,
        'onUpdate:modelValue': (text) => (values.value.name = String(text)),
      })
  })
  // ConfirmDialog stands outside KeepAlive, so it can still ask when the part with the form is
  // hidden.
  const Page = defineComponent(() => () => [
    h(KeepAlive, () => h(isShown.value ? Part : 'hr')),
    h(ConfirmDialog),
  ])
  const routes = ['/', '/clients'].map((path) => ({ path, component: Page }))
  const router = createRouter({ history: createMemoryHistory(), routes })
  await router.push('/')
  await render(RouterView, { global: { plugins: [router] } })
  await page.getByRole('textbox').fill('Анна')
  // KeepAlive deactivates the part instead of unmounting it, so its typed name survives and must
  // still hold up the navigation.
  isShown.value = false
  const left = router.push('/clients')
  await button('Вернуться').click()
  await left
  expect(router.currentRoute.value.path).toBe('/')
})

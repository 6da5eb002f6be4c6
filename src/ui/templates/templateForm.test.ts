/*
 * Mounts a small editor with two fields on a memory router and a real query client, then uses it
 * as a person would. `template` is what the page knows of the stored template, `read` is what the
 * service answers right before a save, and `update` records what is sent. The tests change the
 * first two separately to play another device or a lost answer.
 */
import { useQuery, VueQueryPlugin } from '@tanstack/vue-query'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { defineComponent, h, ref } from 'vue'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'

import { setErrorToaster } from '@/core/errorToast'
import { hasUnsafeWork } from '@/core/unsafeWork'

import Input from '../Input.vue'
import TemplateForm from './TemplateForm.vue'
import { useTemplateForm } from './useTemplateForm'

const WEIGHT = { id: '1', name: 'Вес', hint: '' }

const template = ref(WEIGHT)
const read = vi.fn<() => Promise<typeof WEIGHT>>()
const update = vi.fn<(id: string, values: object) => Promise<void>>()

const Editor = defineComponent(() => {
  // Disabled, so it reads nothing by itself. It provides the function for the key that `toKey`
  // builds, as `readStored` passes only a key.
  useQuery({ queryKey: ['template', '1'], queryFn: read, enabled: false })
  const form = useTemplateForm({
    getTemplate: () => template.value,
    toValues: (stored?: typeof WEIGHT) => ({ name: stored?.name ?? '', hint: stored?.hint ?? '' }),
    tidy: (values) => values,
    findFaults: () => ({}),
    create: () => Promise.resolve(),
    update,
    toKey: (id) => ['template', id],
    listName: 'list',
    texts: { created: 'Создан', saved: 'Сохранён' },
  })
  const textField = (name: 'name' | 'hint') =>
    h(Input, {
      'aria-label': name,
      modelValue: form.values.value[name],
      'onUpdate:modelValue': (text) => (form.values.value[name] = String(text)),
    })
  return () => h(TemplateForm, { form }, () => [textField('name'), textField('hint')])
})

const field = (name: string) => page.getByRole('textbox', { name })
const save = () => page.getByRole('button', { name: 'Сохранить' }).click()

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  template.value = WEIGHT
  // Answers with what `template` holds at the time of the call, unless a test sets another answer.
  read.mockImplementation(() => Promise.resolve(template.value))
  // The reset also clears recorded calls, so that each test counts from zero.
  update.mockReset().mockResolvedValue()
  // The editor's own route is named 'list' because `useWayToList` resolves that name during setup,
  // and the router throws for an unknown one.
  const routes = [{ path: '/', name: 'list', component: Editor }]
  const router = createRouter({ history: createMemoryHistory(), routes })
  await router.push('/')
  // The plugin creates a new query client for each app, so no cached answer passes from one test
  // to the next.
  await render(RouterView, { global: { plugins: [router, VueQueryPlugin] } })
})

test('an untouched template follows newer answers, and what is typed stays until it is stored', async () => {
  template.value = { ...WEIGHT, name: 'Вес утром' }
  await expect.element(field('name')).toHaveValue('Вес утром')

  await field('name').fill('Вес вечером')
  // The name was typed by now, so this newer answer must not replace it.
  template.value = { ...WEIGHT, name: 'Вес в обед' }
  await expect.element(field('name')).toHaveValue('Вес вечером')

  // The save fails for the page although the service may have stored the values, so the work stays
  // unsafe.
  update.mockRejectedValueOnce(new Error('The answer was lost'))
  await save()
  await expect.element(page.getByRole('button', { name: 'Сохранить' })).toBeEnabled()
  expect(hasUnsafeWork()).toBe(true)
  // The template now equals what was typed, which shows that it was stored after all; nothing is
  // left to lose.
  template.value = { ...WEIGHT, name: 'Вес вечером' }
  await vi.waitFor(() => expect(hasUnsafeWork()).toBe(false))
})

test('what was left alone keeps what another device has stored, read right before the save', async () => {
  await field('name').fill('Вес утром')
  template.value = { ...WEIGHT, hint: 'Натощак' } // arrives while the form is open
  await expect.element(field('hint')).toHaveValue('')
  // Differs from the hint that arrived earlier, so the test can tell which of the two answers the
  // save uses.
  read.mockResolvedValue({ ...WEIGHT, hint: 'Без обуви' })
  await save()
  await expect.element(field('hint')).toHaveValue('Без обуви')
  // The typed name is sent along with the hint that was just read, not with the empty one the form
  // showed.
  expect(update.mock.calls).toEqual([['1', { name: 'Вес утром', hint: 'Без обуви' }]])

  await field('hint').fill('')
  await save()
  await vi.waitFor(() => expect(update).toHaveBeenCalledTimes(2))
  // `read` still answers with the name 'Вес', and the name wasn't touched after the first save, so
  // the stored one is taken. The hint was emptied by hand, and that counts as a change.
  expect(update.mock.lastCall).toEqual(['1', { name: 'Вес', hint: '' }])
})

test('nothing is sent while it can’t be read what is stored, nor what nobody has changed', async () => {
  const toasts: string[] = []
  setErrorToaster((text) => toasts.push(text))
  await field('name').fill('Вес утром')
  // Only the first read fails; the next save gets the usual answer from `beforeEach`.
  read.mockRejectedValueOnce(new TypeError('Failed to fetch'))
  await save()
  await vi.waitFor(() =>
    expect(toasts).toEqual([expect.stringMatching(/^Изменения не отправлены: /)]),
  )
  await expect.element(field('name')).toHaveValue('Вес утром')
  expect(update).not.toHaveBeenCalled()

  await save()
  await vi.waitFor(() => expect(update).toHaveBeenCalledOnce())
  await vi.waitFor(() => expect(hasUnsafeWork()).toBe(false))
  await save()
  // Waits until the third save is over, as a call of `update` could otherwise still follow the
  // count.
  await expect.element(page.getByRole('button', { name: 'Сохранить' })).toBeEnabled()
  expect(update).toHaveBeenCalledOnce()
})

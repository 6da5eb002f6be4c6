import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { defineComponent, h, ref } from 'vue'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'

import { hasUnsafeWork } from '@/core/unsafeWork'

import Input from '../Input.vue'
import TemplateForm from './TemplateForm.vue'
import { useTemplateForm } from './useTemplateForm'

const template = ref({ id: '1', name: 'Вес' })
const update = vi.fn<() => Promise<void>>()

const Editor = defineComponent(() => {
  const form = useTemplateForm({
    getTemplate: () => template.value,
    toValues: (stored?: { id: string; name: string }) => ({ name: stored?.name ?? '' }),
    tidy: (values) => values,
    findFaults: () => ({}),
    create: update,
    update,
    listName: 'list',
    texts: { created: 'Создан', saved: 'Сохранён' },
  })
  return () =>
    h(TemplateForm, { form }, () =>
      h(Input, {
        modelValue: form.values.value.name,
        'onUpdate:modelValue': (text) => (form.values.value.name = String(text)),
      }),
    )
})

test('an untouched template follows newer answers, and what is typed stays until it is stored', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const routes = [{ path: '/', name: 'list', component: Editor }]
  const router = createRouter({ history: createMemoryHistory(), routes })
  await router.push('/')
  await render(RouterView, { global: { plugins: [router] } })
  const field = page.getByRole('textbox')
  template.value = { id: '1', name: 'Вес утром' }
  await expect.element(field).toHaveValue('Вес утром')

  await field.fill('Вес вечером')
  template.value = { id: '1', name: 'Вес в обед' }
  await expect.element(field).toHaveValue('Вес вечером')

  update.mockRejectedValueOnce(new Error('The answer was lost'))
  await page.getByRole('button', { name: 'Сохранить' }).click()
  await expect.element(page.getByRole('button', { name: 'Сохранить' })).toBeEnabled()
  expect(hasUnsafeWork()).toBe(true)
  template.value = { id: '1', name: 'Вес вечером' }
  await vi.waitFor(() => expect(hasUnsafeWork()).toBe(false))
})

/*
 * Checks which errors the boundary takes over and which it passes on. A failure to render replaces
 * the page with a retry and is posted as a report. An error in an event handler leaves the page in
 * place and goes to the application's error handler, except for an identity change, which is
 * dropped. `post` counts the reports and `handleError` what reaches the application.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { defineComponent, h, ref } from 'vue'

import { RequestIdentityChangedError } from '@/core/identityChange'

import ErrorBoundary from './ErrorBoundary.vue'

const post = vi.fn<typeof fetch>()
const handleError = vi.fn<(error: unknown) => void>()

beforeEach(() => {
  post.mockResolvedValue(new Response())
  vi.stubGlobal('fetch', post)
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  return () => vi.unstubAllGlobals()
})

/**
 * The page is a component in the default slot, so its errors arise below the boundary, where Vue
 * lets it capture them.
 */
const renderPage = (page: ReturnType<typeof defineComponent>, props = {}) =>
  render(ErrorBoundary, {
    props,
    slots: { default: () => h(page) },
    global: { config: { errorHandler: handleError } },
  })

test('a page that fails to render gives way to a retry, and each failure is reported', async () => {
  const isBroken = ref(true)
  const page = defineComponent({
    name: 'ProgramsPage',
    render() {
      if (isBroken.value) throw new Error('no access to /invite/abc')
      return 'Программы'
    },
  })
  const screen = await renderPage(page)
  const retry = screen.getByRole('button', { name: 'Попробовать снова' })
  await retry.click()
  await expect.element(screen.getByText('Произошла ошибка при загрузке')).toBeVisible()
  // The first render and the failed retry make one report each.
  expect(post).toHaveBeenCalledTimes(2)
  // The error was thrown with `/invite/abc`; the report must not contain what follows `/invite/`.
  expect(JSON.parse(String(post.mock.lastCall?.[1]?.body))).toMatchObject({
    type: 'error-boundary',
    message: 'no access to /invite/[redacted]',
    componentName: 'ProgramsPage',
  })
  isBroken.value = false
  await retry.click()
  await expect.element(screen.getByText('Программы')).toBeVisible()
  expect(handleError).not.toHaveBeenCalled()
})

test('another page gets its own chance', async () => {
  const isBroken = ref(true)
  const page = defineComponent(() => () => {
    if (isBroken.value) throw new Error('broken')
    return 'Клиенты'
  })
  const screen = await renderPage(page, { resetKey: '/programs' })
  await expect.element(screen.getByRole('alert')).toBeVisible()
  // Repaired before the key changes, because the new key makes the boundary render the page again
  // at once. No retry is clicked here.
  isBroken.value = false
  await screen.rerender({ resetKey: '/clients' })
  await expect.element(screen.getByText('Клиенты')).toBeVisible()
})

test.each([
  ['a failed click is for the application to tell', new Error('not saved'), 1],
  ['an identity change concerns nobody', new RequestIdentityChangedError(), 0],
])('the page stays after an error in a handler: %s', async (_, error, told) => {
  // Thrown on a click and not while rendering, so there is still an intact page to keep.
  const save = () => {
    throw error
  }
  const page = defineComponent(() => () => h('button', { onClick: save }, 'Сохранить'))
  const screen = await renderPage(page)
  await screen.getByRole('button').click()
  await expect.element(screen.getByRole('button', { name: 'Сохранить' })).toBeVisible()
  // `told` is 1 for an ordinary error and 0 for an identity change. Neither is posted as a report.
  expect(handleError).toHaveBeenCalledTimes(told)
  expect(post).not.toHaveBeenCalled()
})

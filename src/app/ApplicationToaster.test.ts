/*
 * Renders the toaster on a page of phone size, with an optional fixed button beside it, and checks
 * where messages end up. The tests show messages and poll until the layout has settled. Whether a
 * button is free is decided by hit testing its middle, so anything lying on top of it counts.
 */
import { beforeEach, expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { h, ref } from 'vue'

import { toast } from '@/ui/toast'

import ApplicationToaster from './ApplicationToaster.vue'

/**
 * Undefined renders no button. The render function reads this ref, so a test can add the button
 * while a message is already visible.
 */
const wayOut = ref<{ label: string; style: string }>()

/** Whether no toast covers the middle of the button. */
function isFree(name: string): boolean {
  const control = page.getByRole('button', { name, exact: true }).element()
  const { x, y, width, height } = control.getBoundingClientRect()
  // `contains` also accepts an element inside the button as the hit. For a button of 44 px at left
  // 8 and top 64 the tested point is (30, 86).
  return control.contains(document.elementFromPoint(x + width / 2, y + height / 2))
}

beforeEach(async () => {
  wayOut.value = undefined
  await page.viewport(390, 844)
  await render(() => [
    wayOut.value &&
      h(
        'button',
        { style: `position: fixed; width: 44px; height: 44px; ${wayOut.value.style}` },
        wayOut.value.label,
      ),
    h(ApplicationToaster),
  ])
})

test.each([
  ['Закрыть просмотр', 'top: 12px; right: 12px'],
  ['Назад', 'top: 64px; left: 8px'],
])('a message leaves "%s" free, also when it comes later', async (label, style) => {
  const text = `${label}: ${'эти приседания есть теперь в программах всех ваших клиентов. '.repeat(3)}`
  toast.success(text, { duration: 20_000 })
  const message = page.getByText(text)
  await expect.element(message).toBeVisible()
  // Waits until the message is wholly below the upper edge of the screen, so that the button
  // really comes later.
  await expect.poll(() => message.element().getBoundingClientRect().top).toBeGreaterThan(0)
  wayOut.value = { label, style }
  await expect.poll(() => isFree(label)).toBe(true)
  // The message would last 20 seconds, so it is withdrawn here and doesn't reach into the next
  // case.
  toast.takeBack(text)
  await expect.element(page.getByText(text)).not.toBeInTheDocument()
})

test('a short message stays in the header, not on the title below the way back', async () => {
  wayOut.value = { label: 'Назад', style: 'top: 64px; left: 8px' }
  toast.success('Фидбек отправлен')
  const message = page.getByRole('listitem').filter({ hasText: 'Фидбек отправлен' })
  // The button begins at 64 px; a top of 4 px shows that a short message isn't moved below it.
  await expect.poll(() => message.element().getBoundingClientRect().top).toBe(4)
})

test('newer messages leave the button of an older one free', async () => {
  toast.success('Результаты скопированы', { action: { label: 'Отменить', onClick: () => {} } })
  toast.success('Подход записан')
  toast.success('Видео загружено')
  await expect.element(page.getByText('Видео загружено')).toBeVisible()
  await expect.poll(() => isFree('Отменить')).toBe(true)
})

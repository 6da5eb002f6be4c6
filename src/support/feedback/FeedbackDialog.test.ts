/*
 * Runs the feedback dialog in a browser page, from choosing a file to the letter that the service
 * receives. Requests pass two layers: the stub below takes the letters, and everything else goes
 * on to the fake upload service, while the fake storage receives the pictures. The tests watch
 * whether text and screenshot survive closing or a failure, and whether they are gone after
 * success.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { defineComponent, h, ref } from 'vue'

import { createAppQueryClient } from '@/core/queryClient'
import { hasUnsafeWork } from '@/core/unsafeWork'
import type { AuthStore } from '@/identity/authStore'
import { createFile, JPEG, startFakeStorage } from '@/testing/fakeStorage'
import { startFakeUploadService } from '@/testing/fakeUploadService'
import { toast } from '@/ui/toast'

import FeedbackDialog from './FeedbackDialog.vue'

let auth: AuthStore
let letters: unknown[]

beforeEach(async () => {
  // Keeps the browser's own file chooser from opening, which a test could not operate. `attach`
  // hands the file to the input instead.
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(() => {})
  ;({ auth } = await startFakeUploadService())
  letters = []
  // Has to be read after the fake upload service has started and before the stub below replaces
  // it, or the stub would call itself.
  const serviceFetch = fetch
  vi.stubGlobal('fetch', async (input: RequestInfo, init?: RequestInit) => {
    // `feedback/upload-grant` does not end this way, so requests for a grant go on to the upload
    // service.
    if (!(input instanceof Request) || !input.url.endsWith('/feedback')) {
      return serviceFetch(input, init)
    }
    letters.push(await input.json())
    return new Response(null, { status: 204 })
  })
})

afterEach(() => {
  auth.$dispose()
  vi.unstubAllGlobals()
})

const button = (name: string) => page.getByRole('button', { name, exact: true })
const message = page.getByLabelText('Сообщение')

async function attach(file: File): Promise<void> {
  await button('Прикрепить файл').click()
  // The input appears only some time after the click, so it has to be waited for.
  await vi.waitFor(() => expect(document.querySelector('input[type="file"]')).not.toBeNull())
  await userEvent.upload(document.querySelector('input[type="file"]') ?? document.body, file)
}

/**
 * Wraps the dialog in a parent that holds `open`, as a page would. Closing changes only that prop
 * and the dialog's component stays mounted, so a letter can outlast it.
 */
async function openDialog(): Promise<void> {
  const open = ref(false)
  const screen = defineComponent(() => () => [
    h('button', { onClick: () => (open.value = true) }, 'Обратная связь'),
    h(FeedbackDialog, {
      open: open.value,
      'onUpdate:open': (isOpen: boolean) => (open.value = isOpen),
    }),
  ])
  const queryClient = createAppQueryClient()
  await render(screen, { global: { plugins: [[VueQueryPlugin, { queryClient }]] } })
  await button('Обратная связь').click()
}

test('a letter goes with its screenshot, which tells nothing of a place, and is kept until then', async () => {
  const success = vi.spyOn(toast, 'success')
  const uploads = startFakeStorage((upload) => upload.answer(204))
  await openDialog()
  await message.fill('   ')
  await expect.element(button('Отправить')).toBeDisabled()
  await message.fill(' Спасибо ')
  await page.getByLabelText('Тема (необязательно)').fill('  ')
  // Inserts a comment segment after the picture's first two bytes. Its length of 5 counts the two
  // length bytes themselves and the three letters.
  const picture = `${JPEG.slice(0, 2)}\xFF\xFE\x00\x05GPS${JPEG.slice(2)}`
  await attach(createFile('Экран.jpg', 'image/jpeg', picture))
  await expect.element(page.getByText('Экран.jpg')).toBeVisible()
  expect(hasUnsafeWork()).toBe(true)

  await userEvent.keyboard('{Escape}')
  await expect.element(message).not.toBeInTheDocument()
  await button('Обратная связь').click()
  // The field keeps the spaces as typed; they are trimmed only in the letter that is sent.
  await expect.element(message).toHaveValue(' Спасибо ')
  await button('Отправить').click()
  await vi.waitFor(() => expect(success).toHaveBeenCalledWith('Спасибо за обратную связь!'))
  expect(uploads).toHaveLength(1)
  const sent = uploads[0]?.body instanceof FormData && uploads[0].body.get('file')
  // The `s` flag lets the dot cross line breaks, so the whole file is searched: no `GPS` anywhere,
  // but still a `JFIF`. If no file was sent, the value is `false` and fails as well.
  expect(sent instanceof File && (await sent.text())).toMatch(/^(?!.*GPS).*JFIF/s)
  expect(letters).toEqual([{ subject: null, message: 'Спасибо', screenshotKey: 'files/1' }])
  await expect.element(message).not.toBeInTheDocument()
  expect(hasUnsafeWork()).toBe(false)
})

test('a text that is too long stays whole, and says so', async () => {
  await openDialog()
  const text = 'а'.repeat(5001)
  await message.fill(text)
  // The field must not cut the text silently, or its end would be lost unnoticed.
  await expect.element(message).toHaveValue(text)
  await expect.element(message).toHaveAccessibleDescription(/^Слишком длинный текст/)
  await expect.element(button('Отправить')).toBeDisabled()
})

test('a letter that may have arrived says so, and stays', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const error = vi.spyOn(toast, 'error')
  await openDialog()
  await message.fill('Спасибо')
  // Replaces `fetch` only now, with the kind of error that browsers raise for a lost connection.
  // `sendLetter` can't tell whether the letter has arrived and warns.
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')))
  await button('Отправить').click()
  await expect.element(page.getByRole('alert')).toHaveTextContent(/^Не удалось подтвердить/)
  await expect.element(message).toHaveValue('Спасибо')
  expect(error).not.toHaveBeenCalled()
})

test('a screenshot that can’t be one is refused at once', async () => {
  const error = vi.spyOn(toast, 'error')
  await openDialog()
  // Name and type claim a JPEG and only the content disagrees, so the check has to read the file
  // itself.
  await attach(createFile('Экран.jpg', 'image/jpeg', 'GIF89a'))
  await vi.waitFor(() =>
    expect(error).toHaveBeenCalledWith('Поддерживаются только JPEG, PNG и WebP.'),
  )
  await expect.element(button('Прикрепить файл')).toBeVisible()
})

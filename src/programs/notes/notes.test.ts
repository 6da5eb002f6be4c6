/*
 * Types into the note and comment fields and checks what is sent and what stays on the screen.
 * Before each test a fake service starts that records the body of each write in `writes` and
 * answers with the current `status`, which a test may change midway. `ConfirmDialog` is rendered
 * beside the section, because closing a changed text asks there first.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { h } from 'vue'

import { createAppQueryClient } from '@/core/queryClient'
import { startFakeService } from '@/testing/fakeService'
import { ConfirmDialog } from '@/ui/confirm'

import AssignedCoachNoteSection from './AssignedCoachNoteSection.vue'
import TrainerCommentSection from './TrainerCommentSection.vue'

const entry = { programId: 'program', dayId: 'upper', entryId: 'press' }
const SAVE = '{Control>}{Enter}{/Control}'
const button = (name: string) => page.getByRole('button', { name })

let writes: unknown[]
let status: number

beforeEach(async () => {
  writes = []
  status = 200
  await startFakeService(async (request) => {
    if (request.method === 'GET') return {}
    writes.push(await request.json())
    return Response.json(null, { status })
  })
})

const show = (section: () => unknown) =>
  render(() => [section(), h(ConfirmDialog)], {
    global: { plugins: [[VueQueryPlugin, { queryClient: createAppQueryClient() }]] },
  })

const sections = {
  'Заметка тренера': () => h(AssignedCoachNoteSection, entry),
  Комментарий: () => h(TrainerCommentSection, entry),
}

test.each([
  ['Заметка тренера', '  плечо ', [{ note: 'плечо' }]],
  ['Заметка тренера', '  ', [{ note: null }]],
  ['Комментарий', ' локоть ', [{ text: 'локоть' }]],
  ['Комментарий', '  ', []],
] as const)('%s: "%s" is sent once, as %j', async (name, typed, sent) => {
  await show(sections[name])
  await button(name).click()
  // The shortcut is pressed twice in a row, so a second save during the first must not send the
  // text again.
  await userEvent.keyboard(typed + SAVE + SAVE)
  // A sent text closes its field, so `1 - 1` expects no textbox. An empty comment sends nothing,
  // and `1 - 0` expects the field to stay open.
  await vi.waitFor(() => expect(page.getByRole('textbox').elements()).toHaveLength(1 - sent.length))
  expect(writes).toEqual(sent)
})

test('a text that was refused stays, and Escape asks before it goes', async () => {
  await show(() => h(AssignedCoachNoteSection, { ...entry, note: 'Плечо' }))
  const field = page.getByRole('textbox')
  await button('Редактировать').click()
  status = 500
  await userEvent.keyboard(` и локоть${SAVE}`)
  // Waits for the refusal to arrive, so that Escape meets a failed save and not a running one.
  await expect.element(button('Сохранить')).toBeEnabled()
  await userEvent.keyboard('{Escape}')
  await button('Вернуться').click()
  await expect.element(field).toHaveFocus()
  await expect.element(field).toHaveValue('Плечо и локоть')
  await userEvent.keyboard('{Escape}')
  await button('Закрыть').click()
  await expect.element(field).not.toBeInTheDocument()
  // With the typed text given up, the stored note shows again.
  await expect.element(page.getByText('Плечо', { exact: true })).toBeVisible()
  expect(writes).toHaveLength(1)
})

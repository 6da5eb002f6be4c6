/*
 * Checks that a typed note outlives its field. `typeNote` renders a parent that calls
 * `keepTypedTexts`, types a note and returns the means to hide the field or change the cached
 * plan. The tests then ask `hasUnsafeWork` whether the text still counts as unsaved.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { defineComponent, h, ref } from 'vue'

import { createAppQueryClient } from '@/core/queryClient'
import { queryKeys } from '@/core/queryKeys'
import { hasUnsafeWork } from '@/core/unsafeWork'
import { startFakeService } from '@/testing/fakeService'

import { dayOf, strength } from '../client/program.fixture'
import { benchPress } from '../entry.fixture'
import AssignedCoachNoteSection from './AssignedCoachNoteSection.vue'
import { keepTypedTexts } from './typedTexts'

const PROGRAM = queryKeys.programs.assignedDetail('strength')
const field = page.getByRole('textbox')
const button = (name: string) => page.getByRole('button', { name })

/** Types a note into a day that can be hidden. */
async function typeNote(text: string) {
  const isShown = ref(true)
  const queryClient = createAppQueryClient()
  const trainingDays = [dayOf('a', { exercises: [{ ...benchPress, id: 'press' }] })]
  // The exercise has to be in the cached plan: once a plan is cached, a typed text counts as
  // unsaved only while its entry is found there.
  queryClient.setQueryData(PROGRAM, { ...strength, trainingDays })
  const place = { programId: 'strength', dayId: 'a', entryId: 'press' }
  const program = defineComponent(() => {
    // Called in the parent, which stays mounted. Texts held by the section itself would be lost
    // when it is hidden.
    keepTypedTexts()
    return () => (isShown.value ? h(AssignedCoachNoteSection, place) : null)
  })
  await render(program, { global: { plugins: [[VueQueryPlugin, { queryClient }]] } })
  await button('Заметка тренера').click()
  await field.fill(text)
  return { isShown, queryClient }
}

test('a note out of sight counts as unsaved until it is given up, or its exercise is deleted', async () => {
  const { isShown, queryClient } = await typeNote('Колени наружу')
  isShown.value = false
  await expect.element(field).not.toBeInTheDocument()
  expect(hasUnsafeWork()).toBe(true)
  queryClient.setQueryData(PROGRAM, { ...strength, trainingDays: [] })
  expect(hasUnsafeWork()).toBe(false)

  // The deletion only stopped the text from counting. It is still kept, so the returning field
  // shows it until it is cancelled.
  isShown.value = true
  await expect.element(field).toHaveValue('Колени наружу')
  await button('Отмена').click()
  await expect.element(field).not.toBeInTheDocument()
})

test('a note that is saved while another day is shown is no longer typed', async () => {
  // Receives the resolver of the pending PUT, so the test decides when the save ends.
  let answer: (response: Response) => void = () => undefined
  await startFakeService(({ method }) =>
    method === 'PUT' ? new Promise((resolve) => (answer = resolve)) : strength,
  )
  const { isShown } = await typeNote('Колени наружу')
  await button('Сохранить').click()
  isShown.value = false
  await expect.element(field).not.toBeInTheDocument()
  isShown.value = true
  // The field is a new one, yet it knows of the running save, because the promise is kept with the
  // text.
  await expect.element(field).toHaveAttribute('readonly')
  answer(new Response(null, { status: 204 }))
  await expect.element(field).not.toBeInTheDocument()
  await expect.poll(hasUnsafeWork).toBe(false)
})

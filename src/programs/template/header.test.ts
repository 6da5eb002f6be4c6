/*
 * Checks how a template's header fields combine typing with answers from the service. `open`
 * starts without a template, and each `answer` replaces it as a reading would and waits until the
 * watcher has passed it to the fields. The tests alternate typing and answers, then look at the
 * fields, at `isChanged` and at what `read` would save.
 */
import { expect, test } from 'vitest'
import { nextTick, shallowRef } from 'vue'

import type { ProgramTemplate } from '@/domain/program'

import { useTemplateHeader } from './header'

const template: ProgramTemplate = {
  id: 'strength',
  name: 'Сила',
  split: 'Upper/Lower',
  clientFeedbackModeId: null,
  scheduleModeId: null,
  trainingDays: [],
}

function open() {
  const current = shallowRef<ProgramTemplate>()
  const header = useTemplateHeader(current)
  return {
    ...header,
    async answer(changes: Partial<ProgramTemplate> = {}): Promise<void> {
      current.value = { ...template, ...changes }
      await nextTick()
    },
  }
}

test('fields follow the service until they are touched', async () => {
  const { fields, isChanged, answer } = open()
  await answer()
  // The split's name becomes its id, and the two null modes become 1.
  expect(fields).toEqual({
    name: 'Сила',
    splitId: 2,
    clientFeedbackModeId: 1,
    scheduleModeId: 1,
  })
  expect(isChanged()).toBe(false)

  fields.name = 'Сила и объём'
  await answer({ name: 'Мощь', split: 'Bro Split' })
  expect(fields).toMatchObject({ name: 'Сила и объём', splitId: 4 })
  expect(isChanged()).toBe(true)
})

test('what was saved counts as the service’s own, also while more is typed', async () => {
  const { fields, isChanged, learn, answer } = open()
  await answer()
  fields.name = 'Сила 2'
  const sent = { ...fields }
  // Typed after the copy was taken, so the save covers "Сила 2" and not the field's present text.
  fields.name = 'Сила 20'
  learn(sent)
  await answer({ name: 'Сила 2' })
  expect(fields.name).toBe('Сила 20')
  fields.name = 'Сила'
  // The first name counts as a change now, since the last saved one is "Сила 2".
  expect(isChanged()).toBe(true)
  fields.name = 'Сила 2'
  expect(isChanged()).toBe(false)
})

test('without a name the rest is stored under the one that the template has by then', async () => {
  const { fields, isChanged, read, answer } = open()
  await answer()
  fields.name = ' '
  // A blank name is read as the stored one, here "Сила", so nothing differs.
  expect(isChanged()).toBe(false)
  fields.splitId = 3
  expect(isChanged()).toBe(true)
  await answer({ name: 'Мощь' })
  // The field stays blank, while the new name is remembered for `read`.
  expect(fields.name).toBe(' ')
  expect(read()).toMatchObject({ name: 'Мощь', splitId: 3 })
})

test('a blank at the end is no change, and nobody takes it away from under the cursor', async () => {
  const { fields, isChanged, answer } = open()
  await answer()
  fields.name = 'Сила '
  expect(isChanged()).toBe(false)
  await answer({ clientFeedbackModeId: 2 })
  expect(fields).toMatchObject({ name: 'Сила ', clientFeedbackModeId: 2 })
})

/*
 * Feeds lists of programs to `useShownProgram` and checks which program it shows after each. Lists
 * are written as short texts, and `answer` plays either a cached list or a fresh one from the
 * service. The order of the answers matters, since a choice made after one has to survive the
 * next.
 */
import { expect, test } from 'vitest'
import { nextTick, ref } from 'vue'

import type { ProgramStatus, ProgramSummary } from '@/domain/program'
import { openScreen } from '@/testing/fakeService'

import { useShownProgram } from './useShownProgram'

/** Creates programs from a text such as "old:Completed new:Active". */
const listOf = (text: string): ProgramSummary[] =>
  text.split(' ').map((word) => {
    const [id = '', status] = word.split(':')
    return {
      id,
      status: status as ProgramStatus,
      name: id,
      split: 'Custom',
      startDate: '',
      endDate: '',
      completionRatePercentage: 0,
    }
  })

/**
 * Without a list the programs are still undefined, as before the first answer; a given list counts
 * as fresh.
 */
async function open(list?: string, linkedId = '') {
  const programs = ref(list === undefined ? undefined : listOf(list))
  const isCurrent = ref(list !== undefined)
  const getters = { getClientId: () => 'anna', getLinkedId: () => linkedId }
  const { result } = await openScreen(() => useShownProgram({ programs, isCurrent, ...getters }))
  return {
    ...result,
    // Both refs change before the tick, so the watcher sees them together, and the id is read
    // after it ran.
    async answer(text: string, isFromService = true): Promise<string> {
      programs.value = listOf(text)
      isCurrent.value = isFromService
      await nextTick()
      return result.programId.value
    },
  }
}

// The cached list shows `a` without holding on to it, so the fresh one can still switch to the
// active `b`. From then on `b` stays although `c` becomes active. Once the chosen `a` is gone, the
// default `c` takes over.
test('the active program is shown, else the first, and stays from the service’s first answer on', async () => {
  const { programId, answer, show } = await open()
  expect(programId.value).toBe('')
  await expect(answer('a:Draft b:Expired', false)).resolves.toBe('a')
  await expect(answer('a:Draft b:Active')).resolves.toBe('b')
  await expect(answer('c:Active a:Draft b:Completed')).resolves.toBe('b')
  show('a')
  await expect(answer('c:Active a:Draft b:Completed')).resolves.toBe('a')
  await expect(answer('c:Active b:Completed')).resolves.toBe('c')
})

// A linked program may be missing until a list has contained it. After that, its absence means
// that it was deleted.
test('the program that the address names is shown, though the list may lack it, unless it was deleted', async () => {
  const { programId, answer } = await open('a:Active', 'draft')
  expect(programId.value).toBe('draft')
  await expect(answer('a:Active draft:Draft')).resolves.toBe('draft')
  await expect(answer('a:Active')).resolves.toBe('a')
})

test('a new program stays while an older answer lacks it, but not once it has gone', async () => {
  const { showNew, answer } = await open('a:Active')
  showNew('new')
  await expect(answer('a:Active')).resolves.toBe('new')
  await expect(answer('a:Active new:Draft')).resolves.toBe('new')
  await expect(answer('a:Active')).resolves.toBe('a')
})

// `deleted` never appears in a list, so it changes nothing, and the later import of `c` replaces
// it as the one waited for.
test('an imported program is shown once the client has it, and never if it was deleted', async () => {
  const { showImported, answer } = await open('a:Active')
  showImported('deleted')
  await expect(answer('a:Active b:Draft')).resolves.toBe('a')
  showImported('c')
  await expect(answer('a:Active b:Draft c:Draft')).resolves.toBe('c')
})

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

test('the active program is shown, else the first, until the trainer chooses', async () => {
  const programs = ref<ProgramSummary[]>()
  const { result } = await openScreen(() => useShownProgram(programs))
  const { programId, show } = result
  expect(programId.value).toBe('')
  programs.value = listOf('a:Draft b:Expired')
  expect(programId.value).toBe('a')
  programs.value = listOf('a:Draft b:Active')
  expect(programId.value).toBe('b')

  show('a')
  programs.value = listOf('b:Active a:Draft')
  await nextTick()
  expect(programId.value).toBe('a')
  programs.value = listOf('b:Active')
  await nextTick()
  expect(programId.value).toBe('b')
})

test('a new program stays while an older answer lacks it, but not once it has gone', async () => {
  const programs = ref(listOf('a:Active'))
  const { result } = await openScreen(() => useShownProgram(programs))
  const { programId, showNew } = result
  const answers = ['a:Active', 'a:Active new:Draft', 'a:Active']
  showNew('new')
  const shown: string[] = []
  for (const answer of answers) {
    programs.value = listOf(answer)
    await nextTick()
    shown.push(programId.value)
  }
  expect(shown).toEqual(['new', 'new', 'a'])
})

test('an imported program is shown once the client has it, and never if it was deleted', async () => {
  const programs = ref(listOf('a:Active'))
  const { result } = await openScreen(() => useShownProgram(programs))
  const { programId, showImported } = result
  showImported('deleted')
  programs.value = listOf('a:Active b:Draft')
  await nextTick()
  expect(programId.value).toBe('a')
  showImported('c')
  programs.value = listOf('a:Active b:Draft c:Draft')
  await nextTick()
  expect(programId.value).toBe('c')
})

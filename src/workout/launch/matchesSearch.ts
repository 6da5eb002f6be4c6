import type { WorkoutLaunchClient } from '@/domain/workoutLaunch'

const ALIKE: Readonly<Record<string, string>> = {
  a: 'а',
  b: 'в',
  c: 'с',
  e: 'е',
  h: 'н',
  k: 'к',
  m: 'м',
  o: 'о',
  p: 'р',
  t: 'т',
  x: 'х',
  y: 'у',
  ё: 'е',
}

/** Replaces Latin letters that look like Cyrillic ones, as in "Верх A", so that both match. */
const fold = (text: string): string =>
  text.toLowerCase().replace(/[abcehkmoptxyё]/g, (letter) => ALIKE[letter] ?? letter)

/** Whether the name of the client, the program or a training day contains the text. */
export function matchesSearch({ clientName, program }: WorkoutLaunchClient, text: string): boolean {
  const names = [clientName, program.name, ...program.trainingDays.map(({ name }) => name)]
  return fold(names.join(' ')).includes(fold(text.trim()))
}

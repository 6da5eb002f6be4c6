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

/** Nobody sees which keyboard the letter of "Верх A" came from. */
const fold = (text: string): string =>
  text.toLowerCase().replace(/[abcehkmoptxyё]/g, (letter) => ALIKE[letter] ?? letter)

/** By parts of the client's name, of the program's or of a day's. */
export function matchesSearch({ clientName, program }: WorkoutLaunchClient, text: string): boolean {
  const names = [clientName, program.name, ...program.trainingDays.map(({ name }) => name)]
  return fold(names.join(' ')).includes(fold(text.trim()))
}

/*
 * Fills a trainer's list with clients through the API, one request after the other, so the ids
 * come back in order of creation.
 */
import type { NewClient } from '@/domain/client'

import { readBody } from './answers'
import type { Session } from './session'

const FIRST_NAMES = [
  'Алина',
  'Вера',
  'Глеб',
  'Дина',
  'Егор',
  'Захар',
  'Инна',
  'Клим',
  'Лада',
  'Марк',
]

/** Creates clients named "Алина Новая-001" and so on. Resolves to their ids. */
export async function addClients(trainer: Session, count: number): Promise<string[]> {
  const ids: string[] = []
  for (let number = 1; number <= count; number += 1) {
    // The remainders vary the data predictably: number 10 becomes Алина Новая-010, aged 28, with
    // goalId 3 and levelId 2.
    const client: NewClient = {
      firstName: FIRST_NAMES[number % FIRST_NAMES.length] ?? '',
      lastName: `Новая-${String(number).padStart(3, '0')}`,
      age: 18 + (number % 50),
      height: null,
      startWeight: null,
      goalId: 1 + (number % 4),
      levelId: 1 + (number % 3),
    }
    ids.push(await readBody<string>(trainer.post('clients', client)))
  }
  return ids
}

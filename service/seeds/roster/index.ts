/*
 * Combines the lists of seeded people into one roster for each trainer, under the key from which
 * the trainer's id is derived.
 */
import type { Person } from '../person'
import { otherTrainersClients } from './otherTrainer'
import { resting } from './resting'
import { steady } from './steady'
import { uneven } from './uneven'

export const rosters: Record<'marina' | 'timur', Person[]> = {
  marina: [...steady, ...uneven, ...resting],
  timur: otherTrainersClients,
}

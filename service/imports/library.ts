/*
 * Matches the exercise names of an imported table with stored exercises. The constructor indexes
 * one trainer's library and then the base catalogue under two normalised keys; `find` just looks a
 * name up, while `take` also creates the library row that is missing. What `take` creates goes
 * into the same index, so one instance should serve a whole import.
 */
import { randomUUID } from 'node:crypto'

import type { SystemExercise } from '@/domain/exercise'

import { baseCatalogue } from '../exercises/catalogue'
import {
  cloneSystemExercise,
  exercises,
  findSystemExercise,
  libraryOf,
  type ExerciseRow,
} from '../exercises/library'
import { plain } from '../exercises/search'
import { guessType, nameKey } from './names'
import type { Work } from './recognition/work'

type Known = { own: ExerciseRow } | { base: SystemExercise }

/** Finds exercises by the names in tables: first in the trainer's library, then in the base library. */
export class ExerciseNames {
  readonly #known = new Map<string, Known>()

  constructor(private readonly trainerId: string) {
    const known: [Known, string[]][] = [
      ...libraryOf(trainerId).map((own): [Known, string[]] => {
        const { aliases = [] } = findSystemExercise(own.systemExerciseId ?? '') ?? {}
        return [{ own }, [own.name, ...aliases]]
      }),
      ...baseCatalogue.map((base): [Known, string[]] => [{ base }, [base.name, ...base.aliases]]),
    ]
    // Plain spellings of all exercises are entered before the first loose key, and a key keeps its
    // first owner, so a loose match can't displace a plain one. Within a pass, the trainer's own
    // exercises win.
    for (const keyOf of [plain, nameKey]) {
      for (const [exercise, names] of known)
        for (const name of names) this.#add(keyOf(name), exercise)
    }
  }

  #add(key: string, exercise: Known): void {
    if (!this.#known.has(key)) this.#known.set(key, exercise)
  }

  find(name: string): Known | undefined {
    return this.#known.get(plain(name)) ?? this.#known.get(nameKey(name))
  }

  /** Returns the exercise from the trainer's library, and adds it there if necessary. */
  take(name: string, work: Work): ExerciseRow {
    const known = this.find(name)
    if (known && 'own' in known) return known.own
    const creation = {
      id: randomUUID(),
      trainerId: this.trainerId,
      createdOnUtc: new Date().toISOString(),
    }
    const own = known
      ? cloneSystemExercise(known.base, creation)
      : exercises.put({
          ...creation,
          name,
          exerciseTypeId: guessType(name, work),
          muscleGroupIds: [],
          equipmentTypeId: null,
          description: null,
          videoUrl: null,
          videoKey: null,
          systemExerciseId: null,
          isDeleted: false,
        })
    // Replaces a match from the base library, so that the next `take` of this spelling returns the
    // new row instead of cloning again.
    this.#known.set(plain(name), { own })
    return own
  }
}

import { removeEaten } from '../nutrition/removeDiary'
import { selfProgramsOf } from '../programs/programs'
import { bodyWeights, measurements } from '../progress/progress'
import { results, resultsOfProgram } from '../workouts/results'

/** Deletes a trainer's own results, measurements and diary, but not programs and foods. */
export function removeOwnRecords(trainerId: string): void {
  for (const program of selfProgramsOf(trainerId)) {
    for (const { id } of resultsOfProgram(program.id)) results.remove(id)
  }
  for (const table of [bodyWeights, measurements]) {
    for (const row of table.all()) if (row.clientId === trainerId) table.remove(row.id)
  }
  removeEaten(trainerId)
}

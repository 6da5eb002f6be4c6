/*
 * Answers a trainer's request for the clients with whom a workout can start. It takes the
 * trainer's clients who aren't archived, sorted by name, and describes the active program of each
 * with its results. Clients without an active program are left out.
 */
import { ClientStatus } from '@/domain/client'
import type { WorkoutLaunch } from '@/domain/workoutLaunch'

import { createRoutes } from '../api/http'
import { signedInTrainer } from '../api/people'
import { clientToday, fileUrl } from '../api/request'
import { clients, fullName } from '../people'
import { activeProgramOf } from '../programs/programs'
import { describeLaunch } from './launch'
import { resultsByProgram } from './results'

export const routes = createRoutes()

routes.get('/workout-launch', (context) => {
  const trainer = signedInTrainer(context)
  const readFile = (key: string | null) => fileUrl(context, key)
  // Grouped once before the loop, so each client costs a lookup instead of a search through the
  // results.
  const results = resultsByProgram()
  const cards = clients
    .filter(
      ({ trainerId, statusId }) => trainerId === trainer.id && statusId !== ClientStatus.Archived,
    )
    .sort((a, b) => fullName(a).localeCompare(fullName(b), 'ru'))
    .flatMap((client) => {
      // The client's date serves both the choice of the program and its description, so the two
      // can't disagree about today.
      const today = clientToday(context, client)
      const program = activeProgramOf(client.id, today)
      const recorded = results.get(program?.id ?? '') ?? []
      const card = { id: client.id, name: fullName(client) }
      return program ? describeLaunch(card, program, recorded, { today, fileUrl: readFile }) : []
    })
  const answer: WorkoutLaunch = { clients: cards }
  return context.json(answer)
})

import { ClientStatus } from '@/domain/client'
import type { WorkoutLaunch } from '@/domain/workoutLaunch'

import { createRoutes } from '../api/http'
import { signedInTrainer } from '../api/people'
import { callerToday, fileUrl } from '../api/request'
import { clients, fullName } from '../people'
import { activeProgramOf } from '../programs/programs'
import { describeLaunch } from './launch'
import { resultsByProgram } from './results'

export const routes = createRoutes()

routes.get('/workout-launch', (context) => {
  const trainer = signedInTrainer(context)
  const reader = {
    today: callerToday(context),
    fileUrl: (key: string | null) => fileUrl(context, key),
  }
  const results = resultsByProgram()
  const cards = clients
    .filter(
      ({ trainerId, statusId }) => trainerId === trainer.id && statusId !== ClientStatus.Archived,
    )
    .map((client) => ({ id: client.id, name: fullName(client) }))
    .sort((a, b) => a.name.localeCompare(b.name, 'ru'))
    .flatMap((client) => {
      const program = activeProgramOf(client.id, reader.today)
      return program ? describeLaunch(client, program, results.get(program.id) ?? [], reader) : []
    })
  const answer: WorkoutLaunch = { clients: cards }
  return context.json(answer)
})

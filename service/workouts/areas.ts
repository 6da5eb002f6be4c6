import type { ApiContext } from '../api/http'
import { sendingClient } from '../api/ownClient'
import type { Side } from '../notifications/titles'
import { clients, type ClientRow } from '../people'
import type { ProgramRow } from '../programs/plan'
import { editableProgram, myProgram, ownProgram, selfProgram } from '../programs/routes/plans'

/** One of the addresses for recording workouts, with its access checks. */
export interface Area {
  prefix: string
  by: Side
  /** Throws unless the caller may read the program's results. */
  readable: (context: ApiContext, programId: string) => ProgramRow
  /** Throws unless the caller may record results of the program. */
  editable: (context: ApiContext, programId: string) => ProgramRow
}

export const ofClients: Area = {
  prefix: '/workout-results',
  by: 'trainer',
  readable: ownProgram,
  editable: editableProgram,
}

export const ownTraining: Area = {
  prefix: '/my-training/workout-results',
  by: 'trainer',
  readable: selfProgram,
  editable: selfProgram,
}

export const ofClient: Area = {
  prefix: '/my/workout-results',
  by: 'client',
  readable: myProgram,
  editable(context, programId) {
    sendingClient(context)
    return myProgram(context, programId)
  },
}

export const areas = [ofClients, ownTraining, ofClient]

/** The client who trains by the program; undefined for the trainer's own training. */
export function athleteOf({ clientId }: ProgramRow): ClientRow | undefined {
  return clients.get(clientId ?? '')
}

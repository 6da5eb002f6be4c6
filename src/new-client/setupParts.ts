/*
 * Turns the finished wizard into a list of requests that are sent once the client exists. Each
 * part carries its texts for the user and a `send` that needs only the client's id, so the sender
 * can run the parts in order and keep the failed ones for another try. The values are taken from
 * the entries when the list is built, and a retry sends the same ones.
 */
import { clientsApi } from '@/clients/api'
import { useAssignCheckInTemplate } from '@/clients/queries'
import { createOnce } from '@/core/lostAnswers'
import { toMacros } from '@/domain/macroTargets'
import { clientPlan } from '@/nutrition/planScope'
import { useCreateNutritionPlan } from '@/nutrition/queries'
import { useAssignProgramFromTemplate, useCreateProgramFromScratch } from '@/programs/mutations'
import { toPeriod } from '@/programs/programDraft'

import type { Entries } from './entries'

type ForClient<Answer> = (clientId: string) => Promise<Answer>

/** One part of a new client's setup, such as a program or targets. */
export interface SetupPart {
  /** The name used in error messages. */
  name: string
  done: string
  send: ForClient<unknown>
}

/**
 * Sends a part of the setup unless the client has it already: then an earlier request has succeeded, and
 * only its answer was lost.
 */
const sendOnce = (send: ForClient<unknown>, isThere: ForClient<boolean>): ForClient<unknown> =>
  createOnce<string, null, true>({
    toKey: (clientId) => clientId,
    remember: () => null,
    async send(clientId) {
      await send(clientId)
      return true
    },
    // Turns false into undefined, so that the result is either `true`, the same answer as that of
    // `send`, or nothing.
    find: async (clientId) => (await isThere(clientId)) || undefined,
  })

/**
 * Any assignment counts, whichever template it has. That is enough for a client who has just been
 * created, but not for one who may have had check-ins before.
 */
const hasCheckins: ForClient<boolean> = async (clientId) =>
  Boolean((await clientsApi.getClient(clientId))?.checkInAssignments?.length)

/** Converts the wizard's values to setup parts in the order of sending. */
export function useSetupParts(): (entries: Entries) => SetupPart[] {
  const { mutateAsync: assignTemplate } = useAssignProgramFromTemplate(null)
  const { mutateAsync: createProgram } = useCreateProgramFromScratch(null)
  const { mutateAsync: createPlan } = useCreateNutritionPlan(null)
  const { mutateAsync: assignCheckins } = useAssignCheckInTemplate(null)

  return ({ programWay, program, isNutritionSkipped, nutrition, isCheckinSkipped, checkin }) => {
    const parts: SetupPart[] = []
    const { templateId, weeks, startDate, name, splitId } = program
    // May be empty; a program from scratch then gets no part at all, and neither does any
    // `programWay` other than the two below.
    const period = toPeriod(program)
    if (programWay === 'from-template') {
      parts.push({
        name: 'Программа',
        done: 'Программа назначена',
        send: (clientId) => assignTemplate({ templateId, clientId, weeks, startDate }),
      })
    } else if (programWay === 'from-scratch' && period) {
      parts.push({
        name: 'Программа',
        done: 'Программа создана',
        send: (clientId) => createProgram({ clientId, name: name.trim(), splitId, ...period }),
      })
    }
    if (!isNutritionSkipped) {
      // Text of spaces alone is sent as no recommendations.
      const recommendations = nutrition.recommendations.trim() || undefined
      const plan = { ...toMacros(nutrition), recommendations }
      parts.push({
        name: 'Питание',
        done: 'Питание настроено',
        send: (clientId) => createPlan({ scope: clientPlan(clientId), plan }),
      })
    }
    if (!isCheckinSkipped) {
      // A copy, since `send` runs later and perhaps again, when the form's object may have
      // changed.
      const assignment = { ...checkin }
      parts.push({
        name: 'Чек-ин',
        done: 'Чек-ин настроен',
        send: sendOnce((id) => assignCheckins({ id, ...assignment }), hasCheckins),
      })
    }
    return parts
  }
}

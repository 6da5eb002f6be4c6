/*
 * Leads a draft through its activation: look up the running program, ask if something would be
 * lost, save what is still being typed, then send the new status. Each step can stop the ones
 * after it. The client's time zone decides what counts as today, and with it whether the period is
 * over.
 */
import { useQueryClient } from '@tanstack/vue-query'
import { computed, ref } from 'vue'

import { useClient } from '@/clients/queries'
import { useToday } from '@/core/dates'
import { formatShortDate } from '@/core/format'
import { queryKeys } from '@/core/queryKeys'
import { readForPress } from '@/core/readForPress'
import type { AssignedProgram, ProgramSummary } from '@/domain/program'
import { announce } from '@/ui/announce'
import { useConfirmDialog } from '@/ui/confirm'

import { programsApi } from '../api'
import { useActivateProgram } from '../mutations'
import { checkEditing, useFinishing } from '../prescription/openPrescriptions'

/** Activates a draft for the client, which completes the running program. */
export function useActivation(getProgram: () => AssignedProgram) {
  const queryClient = useQueryClient()
  const { confirm } = useConfirmDialog()
  const isLookingUp = ref(false)
  const { isFinishing, finishOnce } = useFinishing()
  const { mutateAsync, isPending } = useActivateProgram()
  const { data: client } = useClient(() => getProgram().clientId)
  const { today } = useToday(() => client.value?.timeZoneId)

  // Dates are compared as text, which works for the form 2025-03-30. The last day still belongs to
  // the period.
  const isOver = (): boolean => getProgram().duration.endDate < today.value

  /** Reads the client's programs again to find the running one, since the visible list may be outdated. */
  async function findRunning(clientId: string): Promise<ProgramSummary | undefined> {
    const queryKey = queryKeys.programs.assigned(clientId)
    const queryFn = () => programsApi.getForClient(clientId)
    isLookingUp.value = true
    // If reading fails, the cached list has to do. Without one the result is undefined, and
    // activation goes on as if no program were running. Since the failure is caught here, the flag
    // below is reset too.
    const programs = await readForPress(queryClient, { queryKey, queryFn }).catch(() =>
      queryClient.getQueryData<ProgramSummary[]>(queryKey),
    )
    isLookingUp.value = false
    return programs?.find(({ status }) => status === 'Active')
  }

  async function mayActivate({ clientId, duration }: AssignedProgram): Promise<boolean> {
    const running = await findRunning(clientId)
    const period = `${formatShortDate(duration.startDate)} — ${formatShortDate(duration.endDate)}`
    // Comes before the check for a running program, because an expired draft needs a question even
    // when nothing else would end.
    if (isOver()) {
      return confirm({
        title: 'Активировать программу, срок которой истёк?',
        description: running
          ? `Её период (${period}) уже закончился, а «${running.name}» завершится сразу. Клиент останется без активной программы.`
          : `Её период (${period}) уже закончился. Клиент останется без активной программы.`,
        confirmText: 'Активировать',
        variant: 'destructive',
      })
    }
    // Nothing is ended and the period isn't over, so there is nothing to ask.
    if (!running) return true
    return confirm({
      title: 'Активировать программу?',
      description:
        `Клиент перейдёт на новую программу (${period}), а «${running.name}» завершится сразу. ` +
        'Вернуть её будет нельзя.',
      confirmText: 'Активировать',
    })
  }

  return {
    isActivating: computed(() => isLookingUp.value || isFinishing.value || isPending.value),
    async activate(): Promise<void> {
      const program = getProgram()
      // The cheap check runs first, so a failed one causes neither a request nor a question.
      if (!checkEditing() || !(await mayActivate(program))) return
      // Typed values are saved first. If that fails, the program isn't activated.
      if (!(await finishOnce())) return
      // An expired period gives "Expired", in line with the question, which says that the client
      // is left without an active program.
      const status = isOver() ? 'Expired' : 'Active'
      await announce(mutateAsync({ ...program, status }), 'Программа активирована')
    },
  }
}

import { computed } from 'vue'

import { formatShortDate } from '@/core/format'
import type { AssignedProgram } from '@/domain/program'
import { useConfirmDialog } from '@/ui/confirm'

import { announce } from '../announce'
import { useActivateProgram } from '../mutations'
import { useClientPrograms } from '../queries'

/** Hands a draft to the client, who follows one program at a time. */
export function useActivation(getProgram: () => AssignedProgram) {
  const { confirm } = useConfirmDialog()
  const { data: programs } = useClientPrograms(() => getProgram().clientId)
  const { mutateAsync, isPending, isSuccess, variables: activated } = useActivateProgram()

  async function mayEndFormer({ id, duration }: AssignedProgram): Promise<boolean> {
    const former = programs.value?.find(
      (program) => program.status === 'Active' && program.id !== id,
    )
    if (!former) return true
    const period = `${formatShortDate(duration.startDate)} — ${formatShortDate(duration.endDate)}`
    return confirm({
      title: 'Активировать программу?',
      description:
        `Клиент перейдёт на новую программу (${period}), а «${former.name}» завершится сразу. ` +
        'Вернуть её будет нельзя.',
      confirmText: 'Активировать',
    })
  }

  return {
    /** Until the program is here again: as a draft it can't be activated twice. */
    isActivating: computed(
      () => isPending.value || (isSuccess.value && activated.value?.id === getProgram().id),
    ),
    async activate(): Promise<void> {
      const program = getProgram()
      if (await mayEndFormer(program))
        await announce(mutateAsync(program), 'Программа активирована')
    },
  }
}

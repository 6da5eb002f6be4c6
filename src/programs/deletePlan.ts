import { deleteSurely } from '@/core/lostAnswers'

/** When an answer is lost, the plan itself tells whether it is gone. */
export const deletePlan = (
  id: string,
  send: (id: string) => Promise<void>,
  read: (id: string) => Promise<{ id: string } | null>,
): Promise<void> =>
  deleteSurely(
    id,
    () => send(id),
    async () => {
      const plan = await read(id)
      return plan ? [plan] : []
    },
  )

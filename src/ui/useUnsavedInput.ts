import { onScopeDispose, watch } from 'vue'

import { getIdentitySignal } from '@/core/identityChange'
import { guardInput } from '@/core/inputAtRisk'
import { registerUnsafeWork } from '@/core/unsafeWork'

import { useConfirmDialog, type ConfirmOptions } from './confirm'
import { onPageLeave } from './onPageLeave'
import { toast } from './toast'

export type LeaveQuestion = Omit<ConfirmOptions, 'variant'>

const WAIT = 'unsaved-input-wait'

const USUAL_QUESTION: LeaveQuestion = {
  title: 'Закрыть без сохранения?',
  description: 'То, что вы ввели, не сохранится.',
  confirmText: 'Закрыть',
  cancelText: 'Вернуться',
}

interface UnsavedInput {
  isChanged: () => boolean
  /** The write that is on its way: what it stores is not lost. */
  getSaving?: () => Promise<unknown> | undefined
  /** A write that has to end before anybody may leave. */
  mustWait?: () => boolean
  /** The user has said that it may go. */
  giveUp: () => void
  question?: LeaveQuestion
}

/** Asks before typed input is lost; gives the question for those who close it themselves. */
export function useUnsavedInput({
  isChanged,
  getSaving,
  mustWait = () => false,
  giveUp,
  question = USUAL_QUESTION,
}: UnsavedInput) {
  const { confirm } = useConfirmDialog()
  // What somebody has typed goes with them when they sign out: nobody is left to ask.
  const owner = getIdentitySignal()
  const isAtRisk = (): boolean => isChanged() && !owner.aborted

  async function mayLeave(): Promise<boolean> {
    if (mustWait() && !owner.aborted) {
      toast.info('Дождитесь окончания сохранения', { id: WAIT })
      return false
    }
    await getSaving?.()
    const isGivenUp = !isAtRisk() || (await confirm({ ...question, variant: 'destructive' }))
    if (isGivenUp) giveUp() // ask once
    return isGivenUp
  }
  watch(mustWait, (isWaiting) => isWaiting || toast.dismiss(WAIT))
  onPageLeave(mayLeave)
  onScopeDispose(registerUnsafeWork(isAtRisk))
  guardInput(isAtRisk)
  return mayLeave
}

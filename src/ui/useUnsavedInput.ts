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
  /** The running write; it is awaited before asking, since saved input isn't lost. */
  getSaving?: () => Promise<unknown> | undefined
  /** True while a write is running that must finish before the page is left. */
  mustWait?: () => boolean
  /** Called when the user agrees to discard the input. */
  giveUp: () => void
  question?: LeaveQuestion
}

/**
 * Asks for confirmation before navigation discards unsaved input. Returns the function that asks, for
 * components that can be closed without navigation.
 */
export function useUnsavedInput({
  isChanged,
  getSaving,
  mustWait = () => false,
  giveUp,
  question = USUAL_QUESTION,
}: UnsavedInput) {
  const { confirm } = useConfirmDialog()
  // After a sign-out the input is discarded without a question.
  const owner = getIdentitySignal()
  const isAtRisk = (): boolean => isChanged() && !owner.aborted

  async function mayLeave(): Promise<boolean> {
    if (mustWait() && !owner.aborted) {
      toast.info('Дождитесь окончания сохранения', { id: WAIT })
      return false
    }
    await getSaving?.()
    const isGivenUp = !isAtRisk() || (await confirm({ ...question, variant: 'destructive' }))
    if (isGivenUp) giveUp() // so that the question isn't repeated
    return isGivenUp
  }
  watch(mustWait, (isWaiting) => isWaiting || toast.dismiss(WAIT))
  onPageLeave(mayLeave)
  onScopeDispose(registerUnsafeWork(isAtRisk))
  guardInput(isAtRisk)
  return mayLeave
}

import { onScopeDispose, watch } from 'vue'

import { getIdentitySignal } from '@/core/identityChange'
import { guardInput } from '@/core/inputAtRisk'
import { endsWithin } from '@/core/timeout'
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

/** Milliseconds for which a running write holds up people who leave. */
const LONGEST_WAIT = 10_000

/** What people have answered with yes on their way to another page, by that page's location. */
const agreements = new WeakMap<object, LeaveQuestion>()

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

  /** Whoever has agreed to lose input isn't asked again, nor held up by what is saved behind them anyway. */
  function hasAgreed(destination: object | undefined): boolean {
    const agreed = destination && agreements.get(destination)
    return agreed === USUAL_QUESTION || (agreed !== undefined && getSaving?.() !== undefined)
  }

  async function ask(destination?: object): Promise<boolean> {
    const isAgreed = await confirm({ ...question, variant: 'destructive' })
    if (isAgreed && destination) agreements.set(destination, question)
    return isAgreed
  }

  async function mayLeave(destination?: object): Promise<boolean> {
    if (mustWait() && !owner.aborted) {
      toast.info('Дождитесь окончания сохранения', { id: WAIT })
      return false
    }
    const saving = hasAgreed(destination) ? undefined : getSaving?.()
    if (saving) await endsWithin(saving, LONGEST_WAIT)
    const isGivenUp = !isAtRisk() || hasAgreed(destination) || (await ask(destination))
    if (isGivenUp) giveUp() // so that the question isn't repeated
    return isGivenUp
  }
  watch(mustWait, (isWaiting) => isWaiting || toast.dismiss(WAIT))
  onPageLeave(mayLeave)
  onScopeDispose(registerUnsafeWork(isAtRisk))
  guardInput(isAtRisk)
  return () => mayLeave()
}

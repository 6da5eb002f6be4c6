/*
 * Words the confirmation dialogs that precede a deletion and hands back the answer as a promise.
 * Nothing is deleted here: the caller has to wait for true before it goes on.
 */
import type { ProgramDayEntry } from '@/domain/program'
import { useConfirmDialog } from '@/ui/confirm'

import { toEffectiveEntry } from '../card/effectiveEntry'
import { hasVideos, type KeptExercise } from '../drafts/content'
import { isTyped } from '../drafts/enteredSet'

/**
 * Sets that were put aside count as a loss too. Undefined means that there is neither a typed set
 * nor a video.
 */
function describeLoss(entered: KeptExercise): string | undefined {
  const sets = [entered.sets, ...Object.values(entered.setAside)].flat()
  if (!sets.some(isTyped)) return hasVideos(entered) ? 'Снятое видео будет удалено.' : undefined
  return `Введённые подходы${hasVideos(entered) ? ' и видео' : ''} будут удалены.`
}

/** Asked before something is deleted that people have entered. */
export function useQuestions() {
  const { confirm } = useConfirmDialog()
  const ask = (title: string, description: string, confirmText: string): Promise<boolean> =>
    confirm({ title, description, confirmText, variant: 'destructive' })

  return {
    async maySkip(entry: ProgramDayEntry, entered: KeptExercise): Promise<boolean> {
      const loss = describeLoss(entered)
      const { exerciseName } = toEffectiveEntry(entry, entered.substitution?.performedExercise)
      // Resolves to true without a dialog when nothing would be lost.
      return !loss || ask(`Пропустить «${exerciseName}»?`, loss, 'Пропустить')
    },
    // Asks every time, unlike maySkip, which first looks at what was entered.
    mayDrop: ({ exerciseName }: ProgramDayEntry) =>
      ask('Убрать упражнение?', `Всё, что введено для «${exerciseName}», будет удалено.`, 'Убрать'),
    mayGiveUp: ({ exerciseName }: ProgramDayEntry) =>
      ask(
        'Удалить неотправленное?',
        `Всё, что записано для «${exerciseName}» и не отправлено, будет удалено.`,
        'Удалить',
      ),
    mayDropVideo: () => ask('Удалить видео?', 'Видео будет удалено из результата.', 'Удалить'),
  }
}

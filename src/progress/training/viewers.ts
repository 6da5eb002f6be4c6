/*
 * Holds what depends on who is looking at training progress: the request paths, whether a client
 * must be named, and the texts for empty results. Requests and queries look up their mode here
 * instead of branching on it.
 */
import { pathTo, type Path } from '@/core/path'
import type { ProgressViewMode } from '@/domain/exerciseProgress'

/** Everything that differs between viewers of training progress. */
interface ProgressViewer {
  /**
   * `cardio` is also the base to which '/exercises' and '/records' are appended.
   */
  paths: { cardio: Path; mobility: Path }
  /** The viewer looks at a client, whose id every request must contain. */
  namesClient: boolean
  nothingYet: { cardio: string; mobility: string }
}

/**
 * Shared by the two modes in which people see their own progress; they differ only in their paths.
 */
const OWN = {
  namesClient: false,
  nothingYet: {
    cardio: 'Вы ещё не выполняли кардио. Запишите первую тренировку, чтобы увидеть прогресс.',
    mobility: 'Назначьте мобильность в программе или выполните её, чтобы увидеть статистику',
  },
}

/**
 * The `Record` type makes the compiler demand an entry for each mode.
 */
export const VIEWERS: Record<ProgressViewMode, ProgressViewer> = {
  'trainer-client': {
    paths: { cardio: pathTo`cardio-progress`, mobility: pathTo`mobility-compliance` },
    namesClient: true,
    nothingYet: {
      cardio: 'Клиент ещё не выполнял кардио-упражнения',
      mobility: 'У клиента нет выполненных мобильностей за последние 30 дней',
    },
  },
  'client-self': {
    ...OWN,
    paths: { cardio: pathTo`my/cardio-progress`, mobility: pathTo`my/mobility-compliance` },
  },
  self: {
    ...OWN,
    paths: {
      cardio: pathTo`my-training/progress/cardio`,
      mobility: pathTo`my-training/progress/mobility-compliance`,
    },
  },
}

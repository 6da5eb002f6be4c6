import { pathTo, type Path } from '@/core/path'
import type { ProgressViewMode } from '@/domain/exerciseProgress'

/** All that differs between those who look at what was trained. */
interface ProgressViewer {
  paths: { cardio: Path; mobility: Path }
  /** Looks at somebody else, whom every request has to name. */
  namesClient: boolean
  nothingYet: { cardio: string; mobility: string }
}

const OWN = {
  namesClient: false,
  nothingYet: {
    cardio: 'Вы ещё не выполняли кардио. Запишите первую тренировку, чтобы увидеть прогресс.',
    mobility: 'Назначьте мобильность в программе или выполните её, чтобы увидеть статистику',
  },
}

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

import { canAutoReload, hasOpenDialog } from '@/core/canAutoReload'
import { toast } from '@/ui/toast'

import type { RecoveryAction, RecoveryBlockReason } from './outcomes'

/**
 * Where messages follow each other, one at a time, until the user takes them away. What is on its way
 * out, a while later in a tab out of sight, would take a new one of its id along.
 */
class Place {
  #id: string
  #count = 0

  constructor(readonly name: string) {
    this.#id = name
  }

  readonly #leave = ({ id }: { id: string | number }): void => {
    if (id === this.#id) this.#id = `${this.name}-${++this.#count}`
  }

  get lasting() {
    return { id: this.#id, duration: Infinity, onDismiss: this.#leave }
  }

  clear(): void {
    toast.dismiss(this.#id)
    this.#leave({ id: this.#id })
  }
}

const recovery = new Place('palvano-runtime-recovery')
const update = new Place('palvano-app-update')
const blocked = new Place('palvano-runtime-recovery-blocked')

/** What the last offer does, also after its toast was closed. */
let held: RecoveryAction | null = null
/** A section could not be opened, and no other page has been since. */
let isSectionMissing = false
/** Toasts that only tell that something happens. */
const busy = new Set<Place>()

/** Tells that something happens until it has an outcome, which may take the place of the toast. */
async function runVisibly(action: RecoveryAction, place: Place): Promise<void> {
  busy.add(place)
  toast.info('Обновляем приложение…', {
    ...place.lasting,
    description: undefined,
    action: undefined,
  })
  const outcome = await action()
  if (outcome !== 'reloading' && busy.delete(place)) place.clear()
  if (outcome === 'deferred' && !canAutoReload()) {
    toast.warning('Сначала сохраните изменения или дождитесь завершения загрузки')
  }
}

const pressable = (label: string, place: Place, action: RecoveryAction) => ({
  label,
  onClick(event: MouseEvent): void {
    event.preventDefault() // the toast stays for what happens next
    held = null
    blocked.clear()
    void runVisibly(action, place)
  },
})

function showOffer(action: RecoveryAction): void {
  busy.delete(recovery)
  update.clear()
  if (isSectionMissing) {
    toast.error('Не удалось открыть раздел', {
      ...recovery.lasting,
      description: 'Перезагрузите приложение безопасным способом и повторите переход.',
      action: pressable('Перезагрузить', recovery, action),
    })
  } else {
    toast.info('Приложение нужно обновить', {
      ...recovery.lasting,
      description: 'Сохраните незавершённые изменения, затем обновите приложение.',
      action: pressable('Обновить', recovery, action),
    })
  }
}

/** Whoever has closed the offer is not asked again, unless a section fails. */
export function offerReload(action: RecoveryAction): void {
  if (!held || isSectionMissing) showOffer(action)
  held = action
}

export function offerUpdate(apply: RecoveryAction): void {
  toast.info('Доступна новая версия Palvano', {
    ...update.lasting,
    action: pressable('Обновить', update, apply),
  })
}

export const withdrawUpdate = (): void => update.clear()

/** The offer beside it, or in its place, has the button to try again. */
export function showBlock(reason: RecoveryBlockReason): void {
  console.warn('[pwa] Runtime recovery paused:', reason)
  if (reason === 'waiting-service-worker-withdrawn' || isSectionMissing) return
  if (reason.startsWith('persistent-')) {
    toast.warning('Автообновление остановлено', {
      ...blocked.lasting,
      description:
        'Закройте Palvano и откройте снова. Повторная автоперезагрузка заблокирована для защиты данных.',
    })
  } else {
    toast.warning('Не удалось обновить приложение', {
      ...blocked.lasting,
      description:
        'Повторите действие. Если ошибка останется, полностью закройте Palvano и откройте снова.',
    })
  }
}

/** It can wait: on phones it would lie over the buttons of a dialog. */
export function showOfflineReady(): void {
  if (hasOpenDialog()) setTimeout(showOfflineReady, 1000)
  else toast.success('Приложение готово работать offline')
}

/** Until it has an outcome, the user sees that something happens. */
export function recoverVisibly(recover: RecoveryAction): void {
  isSectionMissing = true
  void runVisibly(recover, recovery)
}

export function forgetSection(): void {
  isSectionMissing = false
}

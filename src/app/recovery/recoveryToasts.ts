import type { ExternalToast } from 'vue-sonner'

import { canAutoReload, hasOpenDialog } from '@/core/canAutoReload'
import { toast } from '@/ui/toast'

import type { RecoveryAction, RecoveryBlockReason } from './outcomes'

const NO_CONNECTION = 'Нет подключения к интернету. Обновите, когда связь появится'

/**
 * Shows at most one toast, which stays until it is closed or replaced. After a toast was closed, the next
 * one gets a new id: the library removes closed toasts later, by their id.
 */
class Place {
  #id: string
  #count = 0
  #content: 'nothing' | 'work' | 'failure' | 'offer' = 'nothing'

  constructor(readonly name: string) {
    this.#id = name
  }

  get hasFailure(): boolean {
    return this.#content === 'failure'
  }

  readonly #leave = ({ id }: { id: string | number }): void => {
    if (id !== this.#id) return
    this.#id = `${this.name}-${++this.#count}`
    this.#content = 'nothing'
  }

  show(kind: 'info' | 'warning' | 'error', title: string, options: ExternalToast = {}): void {
    this.#content = kind === 'info' ? 'offer' : 'failure'
    const empty = { description: undefined, action: undefined }
    const lasting = { id: this.#id, duration: Infinity, onDismiss: this.#leave }
    toast[kind](title, { ...empty, ...options, ...lasting })
  }

  clear(): void {
    toast.dismiss(this.#id)
    this.#leave({ id: this.#id })
  }

  /**
   * Shows a progress message during the action, unless the action replaces it with a message of its own.
   */
  async runVisibly(action: RecoveryAction): Promise<void> {
    this.show('info', 'Обновляем приложение…')
    this.#content = 'work'
    const outcome = await action()
    if (outcome !== 'reloading' && this.#content === 'work') this.clear()
    if (outcome !== 'deferred') return
    if (!navigator.onLine) toast.warning(NO_CONNECTION)
    else if (!canAutoReload()) {
      toast.warning('Сначала сохраните изменения или дождитесь завершения загрузки')
    }
  }
}

const section = new Place('palvano-runtime-recovery')
/** Messages about a new release: the offer, then the outcome. */
const update = new Place('palvano-app-update')

/** The action of the last offer, kept after its toast was closed. */
let held: RecoveryAction | null = null
/** A section failed to open and no other page was opened since. */
let isSectionMissing = false

const pressable = (label: string, place: Place, action: RecoveryAction) => ({
  label,
  onClick(event: MouseEvent): void {
    event.preventDefault() // keeps the toast open for the progress message
    held = null
    void place.runVisibly(action)
  },
})

function showOffer(action: RecoveryAction): void {
  if (isSectionMissing) {
    update.clear()
    section.show('error', 'Не удалось открыть раздел', {
      description: 'Перезагрузите приложение безопасным способом и повторите переход.',
      action: pressable('Перезагрузить', section, action),
    })
  } else {
    update.show('info', 'Приложение нужно обновить', {
      description: 'Сохраните незавершённые изменения, затем обновите приложение.',
      action: pressable('Обновить', update, action),
    })
  }
}

export function offerUpdate(apply: RecoveryAction): void {
  if (update.hasFailure) return // the failure message has the same button
  update.show('info', 'Доступна новая версия Palvano', {
    action: pressable('Обновить', update, apply),
  })
}

function offerWhenOnline(action: RecoveryAction): void {
  const offer = (): void => {
    toast.takeBack(NO_CONNECTION)
    if (held !== action) return
    if (isSectionMissing) showOffer(action)
    else offerUpdate(action)
  }
  window.addEventListener('online', offer, { once: true })
}

/**
 * Offers a reload, without a connection as soon as there is one. A closed offer isn't repeated unless a
 * section fails to open.
 */
export function offerReload(action: RecoveryAction): void {
  const isClosed = held !== null && !isSectionMissing
  held = action
  if (isClosed) return
  if (navigator.onLine) showOffer(action)
  else offerWhenOnline(action)
}

export function withdrawUpdate(): void {
  held = null
  update.clear()
}

export function showBlock(reason: RecoveryBlockReason): void {
  console.warn('[pwa] Runtime recovery paused:', reason)
  if (isSectionMissing) return
  if (reason === 'waiting-service-worker-withdrawn') withdrawUpdate()
  else if (reason.startsWith('persistent-')) {
    update.show('warning', 'Автообновление остановлено', {
      description:
        'Закройте Palvano и откройте снова. Повторная автоперезагрузка заблокирована для защиты данных.',
    })
  } else {
    update.show('warning', 'Не удалось обновить приложение', {
      description:
        'Повторите действие. Если ошибка останется, полностью закройте Palvano и откройте снова.',
      action: held ? pressable('Обновить', update, held) : undefined,
    })
  }
}

/** Waits until dialogs are closed, since on phones the toast would cover their buttons. */
export function showOfflineReady(): void {
  if (hasOpenDialog()) setTimeout(showOfflineReady, 1000)
  else toast.success('Приложение готово работать offline')
}

/** Runs the recovery of a missing section with a progress message. */
export function recoverVisibly(recover: RecoveryAction): void {
  isSectionMissing = true
  void section.runVisibly(recover)
}

export function forgetSection(): void {
  isSectionMissing = false
}

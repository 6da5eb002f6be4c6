/*
 * Describes the photos that a label scan asks for and the state each one is in. A required slot
 * counts once its photo is committed, while the optional one merely must not be under way.
 */
import type { LabelSlot } from '@/domain/labelScan'

export interface SlotTexts {
  slot: LabelSlot
  title: string
  hint: string
  isOptional?: boolean
}

/** In display order. */
export const LABEL_SLOTS: readonly SlotTexts[] = [
  { slot: 'front', title: 'Лицевая сторона', hint: 'Название и бренд целиком' },
  { slot: 'barcode', title: 'Штрих-код', hint: 'Код крупно и без бликов' },
  { slot: 'nutrition', title: 'Таблица КБЖУ', hint: 'Порция, единица и все четыре значения' },
  {
    slot: 'ingredients',
    title: 'Состав',
    hint: 'Необязательно, но полезно для проверки',
    isOptional: true,
  },
]

export interface LabelPhoto {
  state: 'empty' | 'preparing' | 'uploading' | 'committed' | 'error'
  /** Set once the photo was checked and may be sent. */
  file?: File
}

/**
 * Local preparation counts as well, so an optional photo holds up completion before its upload
 * begins.
 */
export const isOnItsWay = ({ state }: LabelPhoto): boolean =>
  state === 'preparing' || state === 'uploading'

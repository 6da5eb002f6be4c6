import type { QuantityUnit } from '@/domain/food'
import type { LabelScanReview } from '@/domain/labelScan'
import type { Macros } from '@/domain/nutrition'

/** The known values of a food that the catalogue lacks. */
export interface UnknownFood {
  barcode?: string | null
  initialName?: string | null
  initialMacros?: Macros | null
  initialUnit?: QuantityUnit
  initialServing?: number | null
  /** Says where the values come from. */
  notice?: string
}

/** Shown after a scan that found no food. */
export interface ScanNotice {
  title: string
  description: string
  /** Initial values for creating the food. */
  food: UnknownFood
}

const labelScannerNotice = ({ macrosPer100, gtin }: LabelScanReview): string =>
  [
    'Сканер КБЖУ работает в режиме пилота: карточки в общую базу пока не публикуются.',
    macrosPer100
      ? 'Значения ниже распознаны с этикетки — проверьте их перед сохранением.'
      : 'КБЖУ с фото прочитать не удалось — введите их с упаковки вручную.',
    gtin &&
      `Продукт останется вашим и привяжется к штрих-коду ${gtin}: в следующий раз он откроется сразу.`,
  ]
    .filter(Boolean)
    .join(' ')

/** A label that could be read in part, or not at all. */
export const describeLabel = (review: LabelScanReview): ScanNotice => ({
  title: 'Сканер не распознал этикетку полностью',
  description: review.gtin
    ? `Штрих-код ${review.gtin} распознан. Заполните КБЖУ вручную — продукт останется вашим и привяжется к этому штрих-коду.`
    : 'Заполните продукт вручную — он останется в ваших продуктах.',
  food: {
    barcode: review.gtin,
    initialName: review.name,
    initialMacros: review.macrosPer100,
    initialUnit: review.quantityUnit ?? 'g',
    initialServing: review.servingAmount,
    notice: labelScannerNotice(review),
  },
})

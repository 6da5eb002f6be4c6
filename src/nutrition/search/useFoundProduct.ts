import { readonly, ref, shallowRef } from 'vue'

import type { FoodItem } from '@/domain/food'
import type { LabelScanReview } from '@/domain/labelScan'

import { useBarcodeLookup } from '../diaryQueries'
import { foodDiaryApi } from '../foodDiaryApi'
import { useDiaryScope } from '../scope'
import { describeLabel, type ScanNotice, type UnknownFood } from './unknownFood'

interface NextSteps {
  /** Late answers open nothing. */
  isOpen: () => boolean
  select: (food: FoodItem) => void
  create: (food: UnknownFood) => void
  searchFor: (name: string) => void
}

const isBarcode = (code: string): boolean => /^\d{8,14}$/.test(code)

/** From a scanned package to its food. The latest scan counts, however often it is the same one. */
export function useFoundProduct({ isOpen, select, create, searchFor }: NextSteps) {
  const scope = useDiaryScope()
  const lookUp = useBarcodeLookup()
  const progress = ref<string>()
  const notice = shallowRef<ScanNotice>()
  let latest = 0

  /** Undefined when it failed or something else has been begun meanwhile; `fail` tells of the former. */
  async function follow<Answer>(text: string, work: Promise<Answer>, fail: () => void) {
    latest += 1
    const step = latest
    progress.value = text
    const outcome = await work.then(
      (answer) => ({ answer }),
      () => undefined,
    )
    if (step !== latest || !isOpen()) return undefined
    progress.value = undefined
    if (!outcome) fail()
    return outcome
  }

  function forget(): void {
    latest += 1
    progress.value = undefined
    notice.value = undefined
  }

  async function openCard(foodId: string, fail: () => void): Promise<void> {
    notice.value = undefined
    const card = foodDiaryApi(scope.value).getFood(foodId)
    const opened = await follow('Открываем продукт...', card, fail)
    if (opened) select(opened.answer)
  }

  async function findByBarcode(code: string): Promise<void> {
    forget()
    if (!isBarcode(code)) return
    const lookedUp = await follow('Проверяем штрих-код...', lookUp(code), () => {
      notice.value = {
        title: 'Не удалось проверить штрих-код',
        description: 'Попробуйте снова или найдите продукт по названию.',
        food: { barcode: code },
      }
    })
    if (!lookedUp) return
    const { foodId = null, name = code, barcode = code } = lookedUp.answer ?? {}
    if (name === barcode) return create({ barcode })
    if (foodId === null) return create({ barcode, initialName: name })
    await openCard(foodId, () => {
      searchFor(name)
      notice.value = {
        title: 'Продукт найден, но не открылся',
        description: 'Мы подставили название в поиск — выберите продукт из списка.',
        food: { barcode },
      }
    })
  }

  const openScannedCard = (foodId: string): Promise<void> =>
    openCard(foodId, () => {
      notice.value = {
        title: 'Карточка пока недоступна',
        description: 'Попробуйте найти продукт по названию или добавить личный продукт.',
        food: {},
      }
    })

  function completeLabel(review: LabelScanReview): void {
    forget()
    notice.value = describeLabel(review)
    create(notice.value.food)
  }

  return {
    /** What is being waited for. */
    progress: readonly(progress),
    notice: readonly(notice),
    forget,
    findByBarcode,
    openScannedCard,
    completeLabel,
  }
}

/*
 * Turns a scan into one of three outcomes: a food is selected, a new one is created with what is
 * known, or a notice explains the failure. Requests go through `follow`, which numbers them with
 * the shared `latest` counter and drops an answer that is no longer the newest or comes after
 * closing. `forget` raises the same counter, so it cancels without a successor.
 */
import { readonly, ref, shallowRef } from 'vue'

import { ApiError } from '@/core/errors'
import type { FoodItem } from '@/domain/food'
import type { LabelScanReview } from '@/domain/labelScan'

import { useBarcodeLookup } from '../diaryQueries'
import { foodDiaryApi } from '../foodDiaryApi'
import { useDiaryScope } from '../scope'
import { describeLabel, type ScanNotice, type UnknownFood } from './unknownFood'

interface NextSteps {
  /** Answers that arrive after closing are ignored. */
  isOpen: () => boolean
  select: (food: FoodItem) => void
  create: (food: UnknownFood) => void
  searchFor: (name: string) => void
}

type Fail = (error: unknown) => void | Promise<void>

/**
 * Codes of 8 to 14 digits pass; the check digit isn't verified.
 */
const isBarcode = (code: string): boolean => /^\d{8,14}$/.test(code)

/** Opens the food of a scanned barcode or label. A new scan cancels the one before. */
export function useFoundProduct({ isOpen, select, create, searchFor }: NextSteps) {
  const scope = useDiaryScope()
  const lookUp = useBarcodeLookup()
  const progress = ref<string>()
  const notice = shallowRef<ScanNotice>()
  let latest = 0

  /** Undefined after a failure, which goes to `fail`, and when a newer scan has begun. */
  async function follow<Answer>(text: string, work: Promise<Answer>, fail: Fail) {
    latest += 1
    const step = latest
    progress.value = text
    // Wrapping both results lets a lookup that succeeds with no answer be told from a failure, and
    // keeps a superseded request from rejecting unnoticed.
    const outcome = await work.then(
      (answer) => ({ answer }),
      (error: unknown) => ({ error }),
    )
    // Leaves `progress` alone, since a newer request may have put its own text there.
    if (step !== latest || !isOpen()) return undefined
    progress.value = undefined
    if ('answer' in outcome) return outcome
    // Awaited so that a second lookup started by `fail` ends before the caller's promise does.
    await fail(outcome.error)
    return undefined
  }

  function forget(): void {
    latest += 1
    progress.value = undefined
    notice.value = undefined
  }

  async function openCard(foodId: string, fail: Fail): Promise<void> {
    notice.value = undefined
    const card = foodDiaryApi(scope.value).getFood(foodId)
    const opened = await follow('Открываем продукт...', card, fail)
    if (opened) select(opened.answer)
  }

  async function findByBarcode(code: string, isDoubted = false): Promise<void> {
    // Comes before the check, so even an unusable code cancels the running scan and clears the old
    // notice.
    forget()
    if (!isBarcode(code)) return
    const lookedUp = await follow('Проверяем штрих-код...', lookUp(code, isDoubted), () => {
      notice.value = {
        title: 'Не удалось проверить штрих-код',
        description: 'Попробуйте снова или найдите продукт по названию.',
        food: { barcode: code },
      }
    })
    if (!lookedUp) return
    // With no answer both defaults are the code, so `name === barcode` covers an unknown product
    // as well as one whose name is just its code.
    const { foodId = null, name = code, barcode = code } = lookedUp.answer ?? {}
    if (name === barcode) return create({ barcode })
    if (foodId === null) return create({ barcode, initialName: name })
    await openCard(foodId, (error) => {
      const isGone = error instanceof ApiError && error.isNotFound
      // `isDoubted` limits this to one repetition: a second 404 goes on to the search by name.
      if (isGone && !isDoubted) return findByBarcode(code, true) // the cached answer is outdated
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
    /** Describes the running request. */
    progress: readonly(progress),
    notice: readonly(notice),
    forget,
    // Hides `isDoubted`, which is for the repeated lookup alone.
    findByBarcode: (code: string) => findByBarcode(code),
    openScannedCard,
    completeLabel,
  }
}

/*
 * Defines two diary writes on top of `useDiaryWrite`: moving an entry to another meal and deleting
 * one. Each pairs the request with a function that makes the same change to a given day, and adds
 * a step that can show a toast.
 */
import {
  MEAL_TYPE_LABELS,
  moveEntryInDay,
  removeEntryFromDay,
  type MealType,
} from '@/domain/foodDiary'
import { toast } from '@/ui/toast'

import { useDiaryWrite } from '../diaryWrites'

export const useMoveDiaryEntry = () =>
  useDiaryWrite<{ entryId: string; mealTypeId: MealType }>({
    write: (api, { entryId, mealTypeId }) => api.setDiaryEntryMealType(entryId, mealTypeId),
    foresee:
      ({ entryId, mealTypeId }) =>
      (day) =>
        moveEntryInDay(day, entryId, mealTypeId),
    whenDone: ({ mealTypeId }) =>
      toast.success(`Перенесено: ${MEAL_TYPE_LABELS[mealTypeId].toLowerCase()}`),
  })

export const useDeleteDiaryEntry = () =>
  useDiaryWrite<string>({
    write: (api, entryId) => api.deleteDiaryEntry(entryId),
    foresee: (entryId) => (day) => removeEntryFromDay(day, entryId),
    whenDone(_, { deletionNotice }) {
      // Without a notice the deletion shows no toast here.
      if (deletionNotice) toast.success(deletionNotice)
    },
  })

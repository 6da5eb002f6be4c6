import { ApiError } from '@/core/errors'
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
    async write(api, entryId) {
      try {
        await api.deleteDiaryEntry(entryId)
      } catch (error) {
        // 404: the entry was deleted elsewhere.
        if (!(error instanceof ApiError && error.isNotFound)) throw error
      }
    },
    foresee: (entryId) => (day) => removeEntryFromDay(day, entryId),
    whenDone(_, { deletionNotice }) {
      if (deletionNotice) toast.success(deletionNotice)
    },
  })

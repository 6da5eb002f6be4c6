/*
 * Converts exercises to the form's values and these back to requests. The form works with texts
 * and keeps both kinds of video side by side; which one is stored is decided only on the way out.
 * Creating and updating share one conversion, so a rule changed there holds for both.
 */
import { ExerciseType, type Exercise } from '@/domain/exercise'
import { toWebLink } from '@/ui/webLink'

import type { ExerciseUpdate, NewExercise } from '../api'

/**
 * Texts are kept as typed; blanks are cut off in the conversion to a request.
 */
export interface ExerciseFormValues {
  name: string
  videoUrl: string
  videoKey: string | null
  /** Which of the two videos is saved: the link or the uploaded file. */
  videoMode: 'url' | 'upload'
  isUploading: boolean
  description: string
  /** Ids in the order of choosing. */
  muscleGroupIds: number[]
  equipmentTypeId: number | null
  exerciseTypeId: ExerciseType
}

/**
 * A function rather than a constant, so that no two forms share an object or its array of muscle
 * groups.
 */
export const createEmptyValues = (): ExerciseFormValues => ({
  name: '',
  videoUrl: '',
  videoKey: null,
  videoMode: 'url',
  isUploading: false,
  description: '',
  muscleGroupIds: [],
  equipmentTypeId: null,
  exerciseTypeId: ExerciseType.Strength,
})

/**
 * Missing texts become empty ones, and an exercise without a type counts as strength. The uploaded
 * video decides the mode even if there is a link too.
 */
export function toFormValues(exercise: Exercise): ExerciseFormValues {
  return {
    name: exercise.name,
    videoUrl: exercise.videoUrl ?? '',
    videoKey: exercise.videoKey,
    videoMode: exercise.hasUploadedVideo ? 'upload' : 'url',
    isUploading: false,
    description: exercise.description ?? '',
    muscleGroupIds: exercise.muscleGroups.map(({ id }) => id),
    equipmentTypeId: exercise.equipmentTypeId,
    exerciseTypeId: exercise.exerciseTypeId ?? ExerciseType.Strength,
  }
}

export const LONGEST_NAME = 200
const COPY_SUFFIX = ' (копия)'

/** The form's values for a copy, without an uploaded video: a file belongs to one exercise only. */
export function toCopyValues(exercise: Exercise): ExerciseFormValues {
  // The name is cut before the suffix is added, so the result never exceeds 200 characters: 195
  // letters become 192 + 8.
  return {
    ...toFormValues(exercise),
    name: exercise.name.slice(0, LONGEST_NAME - COPY_SUFFIX.length) + COPY_SUFFIX,
    videoKey: null,
    videoMode: 'url',
  }
}

export function findFaults({ videoMode, videoUrl }: ExerciseFormValues) {
  // An empty link is allowed, as a video is optional, and in upload mode the link isn't checked.
  const isNoLink = videoMode === 'url' && videoUrl.trim() !== '' && !toWebLink(videoUrl)
  return { videoUrl: isNoLink ? 'Это не ссылка. Вставьте адрес страницы с видео.' : undefined }
}

/** Converts the form's values to the service's request. */
export function toExerciseUpdate(values: ExerciseFormValues): ExerciseUpdate {
  const { exerciseTypeId, muscleGroupIds } = values
  // A key left over from upload mode is dropped here. Where no key remains, the link is used, even
  // in upload mode.
  const videoKey = values.videoMode === 'upload' ? values.videoKey : null
  return {
    name: values.name.trim(),
    videoUrl: videoKey ? null : toWebLink(values.videoUrl),
    videoKey,
    description: values.description.trim() || null,
    muscleGroupIds: exerciseTypeId === ExerciseType.Cardio ? [] : muscleGroupIds,
    equipmentTypeId: values.equipmentTypeId,
  }
}

export function toNewExercise(values: ExerciseFormValues): NewExercise {
  // The type goes along only on creation; an update doesn't contain it.
  return { ...toExerciseUpdate(values), exerciseTypeId: values.exerciseTypeId }
}

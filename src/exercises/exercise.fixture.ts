/*
 * Sample exercises for tests: one without a video and the same one with an uploaded film.
 */
import type { Exercise } from '@/domain/exercise'

export const squat: Exercise = {
  id: 'squat',
  name: 'Присед',
  exerciseTypeId: 1,
  exerciseTypeName: 'Силовое',
  muscleGroups: [
    { id: 13, name: 'Ягодицы' },
    { id: 11, name: 'Квадрицепс' },
  ],
  equipmentTypeId: 1,
  equipmentTypeName: 'Штанга',
  description: null,
  videoUrl: null,
  videoKey: null,
  hasUploadedVideo: false,
  videoFileUrl: null,
  systemExerciseId: null,
}

/**
 * The key and the flag go together: the flag selects the form's upload mode, and the key is what
 * gets saved.
 */
export const filmedSquat: Exercise = {
  ...squat,
  videoKey: 'video/squat.mp4',
  hasUploadedVideo: true,
  videoFileUrl: 'data:video/mp4,',
}

import type { ExerciseType } from './enumerations'

export interface MuscleGroupReference {
  id: number
  name: string
}

/** What programs, results and lists show of an exercise. */
export interface ExerciseDetails {
  exerciseTypeId: ExerciseType
  exerciseTypeName: string
  muscleGroups: MuscleGroupReference[]
  equipmentTypeId: number | null
  equipmentTypeName: string | null
  /** How it is done; clients read it. */
  description: string | null
}

/** An exercise of the trainer's own library. */
export interface Exercise extends Omit<ExerciseDetails, 'exerciseTypeId'> {
  id: string
  name: string
  exerciseTypeId: ExerciseType | null
  /** A link to a video elsewhere. */
  videoUrl: string | null
  /** Where an uploaded video is stored. */
  videoKey: string | null
  hasUploadedVideo: boolean
  /** The uploaded video's playable address. */
  videoFileUrl: string | null
  /** The base exercise that this one was cloned from. */
  systemExerciseId: string | null
}

/** An exercise of the base catalogue, which every trainer sees and clones from. */
export interface SystemExercise extends ExerciseDetails {
  id: string
  name: string
  aliases: string[]
}

export interface ExercisePage<T extends Exercise | SystemExercise> {
  items: T[]
  totalCount: number
  pageSize: number
}

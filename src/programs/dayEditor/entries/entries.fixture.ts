import { defaultPrescriptionForType } from '@/domain/prescription'
import type { ProgramDayEntry } from '@/domain/program'

/** "A Bg Cg" creates a single exercise A and a superset "g" of B and C. */
export const entriesOf = (day: string): ProgramDayEntry[] =>
  day.split(' ').map(([id = '', groupId = null], index) => ({
    id,
    order: index + 1,
    originalExerciseId: id,
    exerciseName: `Упражнение ${id}`,
    exerciseTypeId: 1,
    exerciseTypeName: 'Силовое',
    muscleGroups: [],
    equipmentTypeId: 1,
    equipmentTypeName: 'Штанга',
    description: null,
    videoUrl: null,
    videoFileUrl: null,
    exerciseGroupId: groupId,
    note: null,
    prescription: defaultPrescriptionForType(1),
    intensityTechniqueId: 0,
    intensityTechniqueName: 'None',
    individualSetPrescriptions: null,
  }))

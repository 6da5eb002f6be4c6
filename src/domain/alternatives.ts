import { defaultPrescriptionForType, IntensityTechnique } from './prescription'
import type { AllowedSubstitution, PrescriptionOverride, ProgramDayEntry } from './program'

/** What an alternative of another type begins with: the main exercise's targets say nothing to it. */
const usualWork = ({ exerciseTypeId }: AllowedSubstitution): PrescriptionOverride => ({
  prescription: defaultPrescriptionForType(exerciseTypeId),
  intensityTechniqueId: IntensityTechnique.None,
  intensityTechniqueName: 'None',
  individualSetPrescriptions: [],
})

/** The entry that an alternative stands for when it is done in place of the main exercise. */
export function toAlternativeEntry(
  entry: ProgramDayEntry,
  alternative: AllowedSubstitution,
): ProgramDayEntry {
  const { id, exerciseName, exerciseTypeId, exerciseTypeName, muscleGroups, equipmentTypeId } =
    alternative
  const isAlike = exerciseTypeId === entry.exerciseTypeId
  return {
    ...entry,
    id,
    exerciseName,
    exerciseTypeId,
    exerciseTypeName,
    muscleGroups,
    equipmentTypeId,
    ...(isAlike ? {} : usualWork(alternative)),
    ...alternative.prescriptionOverride,
    allowedSubstitutions: [],
  }
}

/*
 * Compares the parts of a submission with the data of a check-in and gives true once nothing
 * entered is missing there.
 */
import type { Checkin, CheckinSubmission } from '@/domain/checkin'

/** Whether a closed check-in contains everything that is still entered on this device. */
export function isAllSent({ data }: Checkin, entered: CheckinSubmission): boolean {
  // Null lists count as empty. Videos are compared by number alone, so two entered against one
  // sent gives false.
  const { weight, measurements, photos, answers, videos } = entered
  return (
    (weight === null || weight === data?.weight) &&
    (measurements ?? []).every(({ measurementPointId, value }) =>
      data?.measurements.some(
        (sent) => sent.measurementPointId === measurementPointId && sent.value === value,
      ),
    ) &&
    (photos ?? []).every(({ poseId }) => data?.photos.some((sent) => sent.poseId === poseId)) &&
    (answers ?? []).every(({ questionId, answerText }) =>
      data?.answers.some(
        (sent) => sent.questionId === questionId && sent.answerText.trim() === answerText.trim(),
      ),
    ) &&
    (videos ?? []).length <= (data?.videos.length ?? 0)
  )
}

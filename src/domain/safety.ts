/** Whether a trainer and a client may exchange workouts, reports and materials. */
export interface SafetyRelationship {
  /** By either of them. */
  isBlocked: boolean
  blockedByMe: boolean
  blockedByOther: boolean
}

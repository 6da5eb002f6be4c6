/** Whether a trainer and a client may exchange workouts, reports and materials. */
export interface SafetyRelationship {
  /** Either the trainer or the client has blocked the other. */
  isBlocked: boolean
  blockedByMe: boolean
  blockedByOther: boolean
}

export interface AccountDeletionAvailability {
  enabled: boolean
  completesWithinHours: number
}

export type DeletionStage =
  | 'Requested'
  | 'Quiesced'
  | 'Purging'
  | 'ExternalCleanup'
  | 'Completed'
  | 'Failed'

export interface AccountDeletionStatus {
  status: DeletionStage
  canRetry: boolean
}

export interface DeletionReceipt extends AccountDeletionStatus {
  /** A secret by which the state of the deletion can be read without a sign-in. */
  statusToken: string
  completesWithinHours: number
}

export interface DeletionRequest {
  password: string
  confirmation?: string
  recoveryHash: string
}

/**
 * Types for the progress of demo seeding, with a nullable client id.
 */
export type DemoSeedStatus = 'Absent' | 'Seeding' | 'Ready' | 'Failed'

export interface DemoSeed {
  status: DemoSeedStatus
  clientId: string | null
}

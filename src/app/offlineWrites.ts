import { draftWrites } from '@/client-drafts/offlineWrites'
import { describeWrites } from '@/core/outbox'
import { workoutWrites } from '@/workout/offlineWrites'

// Evaluated with whatever first looks into the outbox, so that nobody finds there what nobody knows.
describeWrites([workoutWrites, draftWrites])

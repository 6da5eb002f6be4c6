import { draftWrites } from '@/client-drafts/offlineWrites'
import { describeWrites } from '@/core/outbox'
import { workoutWrites } from '@/workout/offlineWrites'

// Imported by every module that reads the outbox, so that the kinds of writes are always registered.
describeWrites([workoutWrites, draftWrites])

/*
 * Requests the feed of the last `days` days, a week by default.
 */
import { apiClient, readJson } from '@/core/http'
import type { WorkoutFeed } from '@/domain/workoutFeed'

export const workoutFeedApi = {
  getFeed: (days = 7): Promise<WorkoutFeed> =>
    readJson(apiClient.get('workout-feed', { searchParams: { days } })),
}

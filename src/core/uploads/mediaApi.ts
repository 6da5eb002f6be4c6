/*
 * Asks the service for permission to upload a file, and returns the grant that describes where and
 * how to send it. The file's content doesn't pass through here. There are two endpoints, and each
 * request type lists the categories for its own, so that the compiler refuses a mix-up such as
 * `logo` in a media request.
 */
import { apiClient, readJson } from '../http'
import type { UploadGrant, UploadGrantRequest } from './types'

export const MediaUploadCategory = {
  WorkoutVideo: 'workout-video',
  FeedbackVideo: 'feedback-video',
  FeedbackAudio: 'feedback-audio',
  FeedbackPhoto: 'feedback-photo',
  CheckinVideo: 'checkin-video',
  ExerciseVideo: 'exercise-video',
} as const
/**
 * The union of the values above, such as `workout-video`, not of the keys.
 */
export type MediaUploadCategory = (typeof MediaUploadCategory)[keyof typeof MediaUploadCategory]

export interface MediaGrantRequest extends UploadGrantRequest {
  /**
   * The two photo categories are written out, since the constant doesn't contain them.
   */
  category: MediaUploadCategory | 'progress-photo' | 'checkin-photo'
  targetClientId?: string
}

export const mediaApi = {
  getUploadUrl: (request: MediaGrantRequest): Promise<UploadGrant> =>
    readJson(apiClient.post('media/upload-grant', { json: request })),
}

export interface TrainerGrantRequest extends UploadGrantRequest {
  category: 'avatar' | 'logo' | 'photo-guide-image' | 'photo-guide-video'
}

/** Asks for the upload of a file that belongs to the signed-in trainer. */
export const requestTrainerGrant = (request: TrainerGrantRequest): Promise<UploadGrant> =>
  readJson(apiClient.post('trainers/me/upload-grant', { json: request }))

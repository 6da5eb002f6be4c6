/*
 * Gathers the requests behind the settings: the signed-in trainer's account with its demo client,
 * and the pose templates. Each method sends one request and hands the answer to a reader that fits
 * its promised type, with `readVoid` where nothing is returned. Nothing is cached or caught here,
 * so callers handle errors and refresh what they show. No method uses `this`, so they can be
 * passed on as plain functions, as the demo client's deletion is.
 */
import { apiClient, readGone, readJson, readList, readVoid } from '@/core/http'
import { pathTo } from '@/core/path'
import type { DemoSeed } from '@/domain/demo'
import type { NewPose, PoseTemplate } from '@/domain/progress'
import type {
  ChangePasswordRequest,
  TelegramConnectResult,
  TelegramStatus,
  TrainerBranding,
  TrainerBrandingUpdate,
  TrainerEmailStatus,
  TrainerProfile,
  TrainerProfileUpdate,
} from '@/domain/trainer'

/** The signed-in trainer's own account. */
export const trainerProfileApi = {
  getTrainerProfile: (): Promise<TrainerProfile> => readJson(apiClient.get('trainers/me')),

  configureProfile: (profile: TrainerProfileUpdate): Promise<void> =>
    readVoid(apiClient.put('trainers/me/profile', { json: profile })),

  getBranding: (): Promise<TrainerBranding> => readJson(apiClient.get('trainers/me/branding')),

  updateBranding: (branding: TrainerBrandingUpdate): Promise<void> =>
    readVoid(apiClient.put('trainers/me/branding', { json: branding })),

  // Takes the key of an image, not the image itself, so the picture has to be stored before this
  // call.
  updateAvatar: (avatarKey: string): Promise<void> =>
    readVoid(apiClient.put('trainers/me/avatar', { json: { avatarKey } })),

  removeAvatar: (): Promise<void> => readVoid(apiClient.delete('trainers/me/avatar')),

  changePassword: (passwords: ChangePasswordRequest): Promise<void> =>
    readVoid(apiClient.put('trainers/me/password', { json: passwords })),

  getEmailStatus: (): Promise<TrainerEmailStatus> =>
    readJson(apiClient.get('trainers/me/email-status')),

  sendVerificationEmail: (): Promise<void> =>
    readVoid(apiClient.post('trainers/me/send-verification-email')),

  completeOnboardingTour: (): Promise<void> =>
    readVoid(apiClient.post('trainers/me/onboarding-tour/complete')),

  getTelegramStatus: (): Promise<TelegramStatus> =>
    readJson(apiClient.get('trainers/me/telegram/status')),

  // Answers with a result of its own type, not with a `TelegramStatus`. The status has to be read
  // again after connecting or disconnecting.
  connectTelegram: (): Promise<TelegramConnectResult> =>
    readJson(apiClient.post('trainers/me/telegram/connect')),

  disconnectTelegram: (): Promise<void> =>
    readVoid(apiClient.post('trainers/me/telegram/disconnect')),

  // The polling query passes a signal to drop an outdated request. The check after a lost
  // recreation calls it without one.
  getDemoStatus: (signal?: AbortSignal): Promise<DemoSeed> =>
    readJson(apiClient.get('trainers/me/demo', { signal })),

  /** Replaces an existing demo client. */
  recreateDemoClient: (): Promise<void> => readVoid(apiClient.post('trainers/me/demo/recreate')),

  // Goes to the general path for clients, not to the demo path, so the caller must pass the id of
  // the demo client: any other id would address that client.
  deleteDemoClient: (clientId: string): Promise<void> =>
    readGone(apiClient.delete(pathTo`clients/${clientId}`)),
}

/** Only the trainer's own templates can be changed, not the built-in ones. */
export const poseTemplatesApi = {
  getAll: (signal?: AbortSignal): Promise<PoseTemplate[]> =>
    readList(apiClient.get('pose-templates', { signal })),

  // Returns the template as the service answers it, with the numeric id that `update` and `delete`
  // need.
  create: (pose: NewPose): Promise<PoseTemplate> =>
    readJson(apiClient.post('pose-templates', { json: pose })),

  // Returns nothing, so a list on screen keeps the old pose until it is read again.
  update: (id: number, pose: NewPose): Promise<void> =>
    readVoid(apiClient.put(pathTo`pose-templates/${String(id)}`, { json: pose })),

  delete: (id: number): Promise<void> =>
    readGone(apiClient.delete(pathTo`pose-templates/${String(id)}`)),
}

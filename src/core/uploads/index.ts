export {
  createUploadCancelledError,
  isFileRefused,
  isRetryableUploadError,
  UPLOAD_NETWORK_ERROR_MESSAGE,
} from './errors'
export { assertFormGrant } from './grants'
export {
  ALLOWED_MEDIA_TYPES,
  hasMediaContent,
  MAX_MEDIA_BYTES,
  MEDIA_KINDS,
  mediaKindFromMime,
  mediaKindFromUrl,
  mimeBaseType,
  type MediaKind,
} from './media'
export {
  mediaApi,
  MediaUploadCategory,
  requestTrainerGrant,
  type MediaGrantRequest,
  type TrainerGrantRequest,
} from './mediaApi'
export {
  isStagedNativeFile,
  type StagedFile,
  type UploadGrant,
  type UploadGrantRequest,
  type UploadInput,
  type UploadToGrantOptions,
} from './types'
export { uploadToGrant } from './uploadToGrant'

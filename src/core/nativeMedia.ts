import { createNativeDoor } from './nativeDoor'

/** A film or sound in the shell's own store: its bytes never enter the page. */
export interface StagedMediaFile {
  stagedId: string
  name: string
  size: number
  mimeType: string
}

type Choice = StagedMediaFile | { cancelled: unknown }

/** Gives films and sounds that stay where they are until they are uploaded or released. */
export interface NativeMedia {
  captureVideo: (options: { maxDurationSeconds: number }) => Promise<Choice>
  pickVideo: () => Promise<Choice>
  pickFile: (options: { types: string[] }) => Promise<Choice>
  release: (options: { stagedId: string }) => Promise<unknown>
  cleanupOrphans: (options: { olderThanHours: number }) => Promise<unknown>
}

export interface NativeUploadEvent {
  /** Of the upload. */
  id: string
  /** Only an end has one. */
  eventId?: string
  name: string
  payload?: { percent?: number; kind?: string; statusCode?: number }
}

interface NativeUpload {
  id: string
  stagedId: string
  mimeType: string
  notificationTitle: string
}

/** Sends staged files, also while the application is closed, and keeps each end until it is acknowledged. */
export interface NativeUploader {
  addListener: (event: 'events', listener: (event: NativeUploadEvent) => void) => unknown
  getPendingEvents: () => Promise<{ events: NativeUploadEvent[] }>
  acknowledgeEvent: (options: { eventId: string }) => Promise<unknown>
  uploadMultipart: (
    upload: NativeUpload & { url: string; fieldName: 'file'; fields: Record<string, string> },
  ) => Promise<unknown>
  startUpload: (
    upload: NativeUpload & { serverUrl: string; method: 'PUT'; headers: Record<string, string> },
  ) => Promise<unknown>
  removeUpload: (options: { id: string }) => Promise<unknown>
}

export interface NativeCamera {
  getPhoto: (options: {
    quality: number
    allowEditing: boolean
    resultType: 'base64'
    source: 'CAMERA' | 'PHOTOS' | 'PROMPT'
    saveToGallery: boolean
    correctOrientation: boolean
    width: number
    height: number
    promptLabelHeader: string
    promptLabelCancel: string
    promptLabelPhoto: string
    promptLabelPicture: string
  }) => Promise<{ base64String?: string; format?: string }>
}

interface MediaPlugins {
  camera: NativeCamera
  media: NativeMedia
  uploader: NativeUploader
}

export const [provideNativeMedia, getNativeMedia] = createNativeDoor<MediaPlugins>()

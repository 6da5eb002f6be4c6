import { POSE_PHOTO_FAULTS } from '@/media/preparePhoto'
import { usePhotoSlots, type PhotoSlotsOptions } from '@/media/usePhotoSlots'
import { toast } from '@/ui/toast'

interface PosePhotosOptions extends Pick<
  PhotoSlotsOptions,
  'stored' | 'keep' | 'upload' | 'draftPlace'
> {
  /** The default error message. */
  failure: string
}

/** Photo slots with one photo per pose. */
export const usePosePhotos = ({ failure, ...options }: PosePhotosOptions) =>
  usePhotoSlots({
    ...options,
    texts: { ...POSE_PHOTO_FAULTS, failure },
    onTaken: () => toast.success('Фото загружено'),
  })

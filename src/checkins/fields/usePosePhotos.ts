import { POSE_PHOTO_FAULTS } from '@/media/preparePhoto'
import { usePhotoSlots, type PhotoSlotsOptions } from '@/media/usePhotoSlots'
import { toast } from '@/ui/toast'

interface PosePhotosOptions extends Pick<
  PhotoSlotsOptions,
  'stored' | 'keep' | 'upload' | 'draftPlace'
> {
  /** What a failure says that has no words of its own. */
  failure: string
}

/** One photo for each pose. */
export const usePosePhotos = ({ failure, ...options }: PosePhotosOptions) =>
  usePhotoSlots({
    ...options,
    texts: { ...POSE_PHOTO_FAULTS, failure },
    onTaken: () => toast.success('Фото загружено'),
  })

import { usePhotoSlots, type PhotoSlotsOptions } from '@/media/usePhotoSlots'
import { toast } from '@/ui/toast'

interface PosePhotosOptions extends Pick<PhotoSlotsOptions, 'stored' | 'keep' | 'upload'> {
  /** What a failure says that has no words of its own. */
  failure: string
}

/** One photo for each pose. */
export const usePosePhotos = ({ failure, ...options }: PosePhotosOptions) =>
  usePhotoSlots({
    ...options,
    texts: {
      wrongType: 'Поддерживаются только изображения JPEG, PNG и WebP',
      empty: 'Нельзя загрузить пустой файл',
      tooLarge: 'Фото слишком большое. Максимум 5 МБ.',
      failure,
    },
    onTaken: () => toast.success('Фото загружено'),
  })

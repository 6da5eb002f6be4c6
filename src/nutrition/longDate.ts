import { createDateFormat } from '@/core/format'

/** "четверг, 16 апреля". */
export const formatLongDate = createDateFormat({ weekday: 'long', day: 'numeric', month: 'long' })

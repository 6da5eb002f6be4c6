import type { NotificationType } from '@/domain/notification'

import { table, type Row } from '../store'

/** The types for which a client has switched off pushes. The row's id is the client's. */
interface SilentTypes extends Row {
  types: NotificationType[]
}

export const silentTypes = table<SilentTypes>('silentNotificationTypes')

/** The reader has switched off pushes for this type. */
export const isSilent = (readerId: string, type: NotificationType): boolean =>
  silentTypes.get(readerId)?.types.includes(type) ?? false

export function setSilent(readerId: string, type: NotificationType, isOff: boolean): void {
  const others = (silentTypes.get(readerId)?.types ?? []).filter((other) => other !== type)
  silentTypes.put({ id: readerId, types: isOff ? [...others, type] : others })
}

import { reactive, watch, type Ref } from 'vue'

import {
  ClientFeedbackMode,
  splitIdFromName,
  type ProgramTemplate,
  type TrainingSplit,
} from '@/domain/program'
import { ScheduleMode } from '@/domain/schedule'

export interface TemplateHeader {
  name: string
  splitId: TrainingSplit
  clientFeedbackModeId: ClientFeedbackMode
  scheduleModeId: ScheduleMode
}

const KEYS = ['name', 'splitId', 'clientFeedbackModeId', 'scheduleModeId'] as const

const NEW_HEADER: TemplateHeader = {
  name: 'Новая программа',
  splitId: 1,
  clientFeedbackModeId: ClientFeedbackMode.Simple,
  scheduleModeId: ScheduleMode.Weekdays,
}

export const readHeader = (template: ProgramTemplate): TemplateHeader => ({
  name: template.name,
  splitId: splitIdFromName(template.split) ?? 5,
  clientFeedbackModeId: template.clientFeedbackModeId ?? ClientFeedbackMode.Simple,
  scheduleModeId: template.scheduleModeId ?? ScheduleMode.Weekdays,
})

const isSame = (one: string | number, other: string | number): boolean =>
  String(one).trim() === String(other).trim()

export const isStored = (header: TemplateHeader, template: ProgramTemplate): boolean =>
  KEYS.every((key) => isSame(header[key], readHeader(template)[key]))

/** The header's fields. Unchanged ones take over new values from the service. */
export function useTemplateHeader(template: Readonly<Ref<ProgramTemplate | null | undefined>>) {
  const fields: TemplateHeader = reactive({ ...NEW_HEADER })
  /** The service's values at the time when the fields were filled or saved. */
  const known: TemplateHeader = reactive({ ...NEW_HEADER })

  const isNameless = (): boolean => fields.name.trim() === ''
  /** The values to save. An empty name is replaced by the stored one. */
  const read = (): TemplateHeader => ({ ...fields, name: isNameless() ? known.name : fields.name })

  function follow<Key extends keyof TemplateHeader>(key: Key, value: TemplateHeader[Key]): void {
    if (!isSame(fields[key], value)) {
      if (!isSame(read()[key], known[key])) return
      if (isSame(fields[key], known[key])) fields[key] = value
    }
    known[key] = value
  }

  function refresh(current: ProgramTemplate): void {
    const header = readHeader(current)
    for (const key of KEYS) follow(key, header[key])
  }

  watch(template, (current) => current && refresh(current), { immediate: true })

  return {
    fields,
    isNameless,
    read,
    refresh,
    isChanged: (): boolean => KEYS.some((key) => !isSame(read()[key], known[key])),
    /** Returns a field that is saved at once to the stored value, as it couldn't be saved. */
    restore<Key extends keyof TemplateHeader>(key: Key): void {
      fields[key] = known[key]
    },
    /** Call this after the header was saved. */
    learn: (header: TemplateHeader): void => void Object.assign(known, header),
  }
}

export type HeaderFields = ReturnType<typeof useTemplateHeader>

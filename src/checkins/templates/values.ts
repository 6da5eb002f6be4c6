import {
  CheckInMetricType,
  type CheckinTemplate,
  type CheckinTemplateField,
} from '@/domain/checkin'

/** A field without `order`, which is its index in the list. */
export type CheckinTemplateDraftField = Omit<CheckinTemplateField, 'id' | 'order'>

export interface CheckinTemplateValues {
  name: string
  fields: CheckinTemplateDraftField[]
  /** Ids in the order of choosing. */
  measurementPointIds: number[]
}

const { Weight, Measurements, Photo, Video, Custom } = CheckInMetricType

export const createField = (): CheckinTemplateDraftField => ({
  label: '',
  typeId: Custom,
  required: false,
})

export function toValues(template?: CheckinTemplate): CheckinTemplateValues {
  if (!template) {
    const weight = { label: 'Вес', typeId: Weight, required: true }
    return { name: '', fields: [weight], measurementPointIds: [] }
  }
  return {
    name: template.name,
    fields: template.fields.map(({ label, typeId, required }) => ({ label, typeId, required })),
    measurementPointIds: template.measurementPoints.map(({ pointId }) => pointId),
  }
}

const isNamed = ({ label }: CheckinTemplateDraftField): boolean => label.trim() !== ''

/** Types that may occur only once in a template, since a check-in stores one value for each. */
const ONCE: readonly number[] = [Weight, Measurements, Photo, Video]

export function isRepeated(
  field: CheckinTemplateDraftField,
  fields: readonly CheckinTemplateDraftField[],
): boolean {
  const sameKind = fields.filter((other) => isNamed(other) && other.typeId === field.typeId)
  return ONCE.includes(field.typeId) && sameKind.indexOf(field) > 0
}

export function tidy(values: CheckinTemplateValues): CheckinTemplateValues {
  const fields = values.fields.filter(isNamed)
  return fields.length > 0 ? { ...values, fields } : values
}

function findFieldsFault(fields: readonly CheckinTemplateDraftField[]): string | undefined {
  if (!fields.some(isNamed)) return 'Добавьте хотя бы одно поле'
  return fields.some((field) => isRepeated(field, fields))
    ? 'Поле такого типа уже есть: смените тип или удалите строку'
    : undefined
}

function findPointsFault({
  fields,
  measurementPointIds,
}: CheckinTemplateValues): string | undefined {
  const asking = fields.filter(({ typeId }) => typeId === Measurements)
  if (measurementPointIds.length > 0) {
    return asking.length > 0
      ? undefined
      : 'Клиента о них не спросят: добавьте поле типа «Замеры» или снимите отметки'
  }
  // A required measurements step without any points can't be completed.
  return asking.some(({ required }) => required) ? 'Отметьте хотя бы одну точку замеров' : undefined
}

export const findFaults = (values: CheckinTemplateValues) => ({
  name: values.name.trim() ? undefined : 'Введите название шаблона',
  fields: findFieldsFault(values.fields),
  measurementPointIds: findPointsFault(values),
})

/** The content of an update; the name is sent only for a new template. */
export const toContent = ({ fields, measurementPointIds }: CheckinTemplateValues) => ({
  fields: fields.map((field, index) => ({
    ...field,
    label: field.label.trim(),
    order: index + 1,
  })),
  measurementPointIds,
})

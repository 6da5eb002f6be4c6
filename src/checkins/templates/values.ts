import {
  CheckInMetricType,
  type CheckinTemplate,
  type CheckinTemplateField,
} from '@/domain/checkin'

/** Its place among the others is its order. */
export type CheckinTemplateDraftField = Omit<CheckinTemplateField, 'id' | 'order'>

export interface CheckinTemplateValues {
  name: string
  fields: CheckinTemplateDraftField[]
  /** In the order in which they were ticked. */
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

/** A check-in has one answer for each of these, whatever the fields are called. */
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
  // Nobody could get past a required step without anything to fill in.
  return asking.some(({ required }) => required) ? 'Отметьте хотя бы одну точку замеров' : undefined
}

export const findFaults = (values: CheckinTemplateValues) => ({
  name: values.name.trim() ? undefined : 'Введите название шаблона',
  fields: findFieldsFault(values.fields),
  measurementPointIds: findPointsFault(values),
})

/** All but the name, which only a new template gets. */
export const toContent = ({ fields, measurementPointIds }: CheckinTemplateValues) => ({
  fields: fields.map((field, index) => ({ ...field, order: index + 1 })),
  measurementPointIds,
})

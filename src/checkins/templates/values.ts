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

const { Weight, Measurements, Custom } = CheckInMetricType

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

export function tidy(values: CheckinTemplateValues): CheckinTemplateValues {
  const fields = values.fields.filter(isNamed)
  return fields.length > 0 ? { ...values, fields } : values
}

export function findFaults({ name, fields, measurementPointIds }: CheckinTemplateValues) {
  const asksForPoints = fields.some(({ typeId, required }) => typeId === Measurements && required)
  return {
    name: name.trim() ? undefined : 'Введите название шаблона',
    fields: fields.some(isNamed) ? undefined : 'Добавьте хотя бы одно поле',
    // Nobody could get past a required step without anything to fill in.
    measurementPointIds:
      asksForPoints && measurementPointIds.length === 0
        ? 'Отметьте хотя бы одну точку замеров'
        : undefined,
  }
}

/** All but the name, which only a new template gets. */
export const toContent = ({ fields, measurementPointIds }: CheckinTemplateValues) => ({
  fields: fields.map((field, index) => ({ ...field, order: index + 1 })),
  measurementPointIds,
})

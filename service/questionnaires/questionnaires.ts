import type { QuestionnaireResponse, QuestionnaireTemplate } from '@/domain/questionnaire'

import { table, type Row } from '../store'

export interface QuestionnaireTemplateRow extends QuestionnaireTemplate {
  trainerId: string
  createdOnUtc: string
}

/** Answers keep their question's words, whatever becomes of the template. */
export interface QuestionnaireResponseRow extends QuestionnaireResponse {
  id: string
  clientId: string
}

/** By the client's id. */
interface RegistrationPhotosRow extends Row {
  storageKeys: string[]
}

export const questionnaireTemplates = table<QuestionnaireTemplateRow>('questionnaireTemplates')
export const questionnaireResponses = table<QuestionnaireResponseRow>('questionnaireResponses')
export const registrationPhotos = table<RegistrationPhotosRow>('registrationPhotos')

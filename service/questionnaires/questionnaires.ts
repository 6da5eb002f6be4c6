import type { QuestionnaireResponse, QuestionnaireTemplate } from '@/domain/questionnaire'

import { table, type Row } from '../store'

export interface QuestionnaireTemplateRow extends QuestionnaireTemplate {
  trainerId: string
  createdOnUtc: string
}

/** Contains the questions' texts, so that answers stay readable when the template changes. */
export interface QuestionnaireResponseRow extends QuestionnaireResponse {
  id: string
  clientId: string
}

/** Storage keys of the photos from a client's registration. */
interface RegistrationPhotosRow extends Row {
  storageKeys: string[]
}

export const questionnaireTemplates = table<QuestionnaireTemplateRow>('questionnaireTemplates')
export const questionnaireResponses = table<QuestionnaireResponseRow>('questionnaireResponses')
export const registrationPhotos = table<RegistrationPhotosRow>('registrationPhotos')

/*
 * Fills the table of sign-up links with examples whose dates move with the given day. Between them
 * they show every status: links that work, one that is used up, one that has expired and one that
 * is deactivated. They are stored directly rather than through `addLink`, because they need fixed
 * codes, past dates and uses already counted.
 */
import { addDays } from '../dates'
import { idFor } from '../ids'
import { trainerId } from '../seeds/person'
import { onboardingLinks } from './links'

interface LinkSeed {
  trainer: 'marina' | 'timur'
  title?: string
  /**
   * Together with the trainer it forms the questionnaire's id, so it must match the name under
   * which that questionnaire is seeded.
   */
  questionnaire?: string
  created: number
  days: number
  used: number
  maxUses?: number
  isDeactivated?: true
}

/** Links by code. `created` counts days before today, `days` is the time for which the link works. */
const links: Record<string, LinkSeed> = {
  marina: {
    trainer: 'marina',
    title: 'Заявки из Telegram',
    questionnaire: 'Стартовая анкета',
    created: 3,
    days: 30,
    used: 3,
    maxUses: 10,
  },
  'marina-short': { trainer: 'marina', created: 12, days: 90, used: 7 },
  'marina-full': {
    trainer: 'marina',
    title: 'Пять мест на лето',
    questionnaire: 'Стартовая анкета',
    created: 20,
    days: 30,
    used: 5,
    maxUses: 5,
  },
  'marina-late': { trainer: 'marina', title: 'Марафон', created: 41, days: 14, used: 12 },
  'marina-off': {
    trainer: 'marina',
    title: 'Пост с опечаткой в цене',
    questionnaire: 'Питание и режим дня',
    created: 50,
    days: 90,
    used: 1,
    isDeactivated: true,
  },
  timur: { trainer: 'timur', title: 'Визитка в зале', created: 9, days: 90, used: 0 },
}

export function seedOnboardingLinks(today: string): void {
  for (const [code, link] of Object.entries(links)) {
    // The expiry is counted from the creation: `marina`, made 3 days ago for 30 days, works for
    // another 27, while `marina-late`, made 41 days ago for 14, ended 27 days ago.
    const { trainer, title = null, questionnaire, created, days, used, maxUses = null } = link
    onboardingLinks.put({
      id: idFor('onboarding link', code),
      trainerId: trainerId(trainer),
      code,
      title,
      questionnaireTemplateId: questionnaire
        ? idFor('questionnaire', trainer, questionnaire)
        : null,
      expiryDate: `${addDays(today, days - created)}T15:10:00.000Z`,
      usageCount: used,
      maxUses,
      isDeactivated: link.isDeactivated ?? false,
      createdOnUtc: `${addDays(today, -created)}T15:10:00.000Z`,
    })
  }
}

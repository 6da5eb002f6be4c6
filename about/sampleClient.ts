/** The same invented client in all sections. */
export const sampleClient = {
  name: 'Анна Соколова',
  firstName: 'Анна',
  shortName: 'Анна С.',
  initials: 'АС',
  engagement: '86%',
  program: 'Сушка',
} as const

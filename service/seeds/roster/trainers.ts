import type { Person } from '../person'

/** Trainers who record their own weight, measurements and food. */
export const athletes: Person[] = [
  {
    key: 'marina',
    isTrainer: true,
    firstName: 'Марина',
    lastName: 'Соболева',
    statusId: 3,
    goalId: 1,
    levelId: 3,
    startWeight: 61,
    joined: 446,
    diligence: 0.9,
    weightChange: 0.05,
    calories: 2050,
    hasTrainingDayMacros: true,
  },
]

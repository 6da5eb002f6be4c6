/*
 * Checks which entries the sidebar, the bottom bar and the sheet mark for a path, by testing the
 * pattern of each entry and comparing the labels that match. Groups are flattened first, so
 * expected labels stand in menu order.
 */
import { expect, test } from 'vitest'

import { BOTTOM_TABS, SHEET_GROUPS, SIDEBAR_GROUPS, type NavigationEntry } from './navigation'

const listActive = (entries: NavigationEntry[], path: string) =>
  entries.filter(({ pattern }) => pattern.test(path)).map(({ label }) => label)

const sidebar = SIDEBAR_GROUPS.flatMap(({ entries }) => entries)
const sheet = SHEET_GROUPS.flatMap(({ entries }) => entries)

test.each([
  ['/', ['Главная'], ['Главная'], []],
  ['/clients/42/program', ['Клиенты'], ['Клиенты'], []],
  ['/redflags', [], [], []],
  ['/nutrition-guide', [], [], []],
  ['/self-training/progress', ['Моя тренировка'], [], ['Моя тренировка']],
  ['/self-training/nutrition', ['Моё питание'], [], ['Моё питание']],
  ['/self-training/food-diary', ['Моё питание'], [], ['Моё питание']],
  ['/onboarding-links', ['Приглашения'], [], ['Приглашения']],
])('%s marks %j in the sidebar, %j in the bar and %j in the sheet', (path, ...expected) => {
  // This order must be that of the three expected lists, which the rest parameter collects.
  const active = [sidebar, BOTTOM_TABS, sheet].map((entries) => listActive(entries, path))
  expect(active).toEqual(expected)
})

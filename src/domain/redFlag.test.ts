/*
 * Checks both sides of the limits between risk tiers, and the grouping of episodes into ranked
 * clients.
 */
import { expect, test } from 'vitest'

import { groupEpisodesByClient, riskTierOfScore, type RedFlagEpisode } from './redFlag'

test.each([
  [70, 'critical'],
  [69, 'high'],
  [40, 'high'],
  [39.5, 'medium'],
  [20, 'medium'],
  [1, 'low'],
  [0.5, 'info'],
  [0, 'info'],
])('a score of %f is %s', (score, tier) => {
  expect(riskTierOfScore(score)).toBe(tier)
})

test('clients are ranked by what they show now', () => {
  const episode = (clientName: string, riskScore: number, isCurrentlyDetected = true) =>
    ({ clientId: clientName, clientName, riskScore, isCurrentlyDetected }) as RedFlagEpisode
  // The current scores of Павел, 40 + 30 + 50 = 120, are capped at 100. The 90 of Олег is no
  // longer detected, so he is left out. Equal scores of 30 are ordered by name.
  const groups = groupEpisodesByClient([
    episode('Яна', 30),
    episode('Ёлка', 30),
    episode('Павел', 40),
    episode('Олег', 90, false),
    episode('Павел', 30),
    episode('Павел', 50),
  ])
  expect(
    groups.map(({ clientName, riskScore, flags }) => [clientName, riskScore, flags.length]),
  ).toEqual([
    ['Павел', 100, 3],
    ['Ёлка', 30, 1],
    ['Яна', 30, 1],
  ])
})

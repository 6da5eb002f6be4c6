/*
 * Unwraps answers of the API for the tests. readBody fails on a status of 300 or more and names
 * the address, while statusOf passes any status on.
 */
import { expect, type APIResponse } from '@playwright/test'

import type { ClientPage } from '@/domain/client'

import type { Session } from './session'

export async function readBody<T>(answer: Promise<APIResponse>): Promise<T> {
  const response = await answer
  expect(response.status(), response.url()).toBeLessThan(300)
  return response.json()
}

export async function statusOf(answer: Promise<APIResponse>): Promise<number> {
  return (await answer).status()
}

/** The id of the first client that matches the query. */
export async function findClient(trainer: Session, query: Record<string, string>): Promise<string> {
  // pageSize comes last, so it wins over one in the query.
  const parameters = new URLSearchParams({ ...query, pageSize: '1' })
  const { items } = await readBody<ClientPage>(trainer.get(`clients?${parameters}`))
  expect(items, JSON.stringify(query)).toHaveLength(1)
  return items[0]?.id ?? ''
}

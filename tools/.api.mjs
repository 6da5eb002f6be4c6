/*
 * Starts a session for an email in a fresh request context, loading the session's class on call.
 */
import { chromium, request } from '@playwright/test'
import { createHash, randomBytes } from 'node:crypto'
export async function session(email, origin='http://127.0.0.1:8130') {
  const { Session } = await import('../journeys/support/session.ts')
  const ctx = await request.newContext()
  return Session.start(ctx, email, origin)
}

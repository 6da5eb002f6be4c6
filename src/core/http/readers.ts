import { HTTPError } from 'ky'

import { ApiError, readApiProblem } from '../errors'
import { putInPlace } from './places'

export function toApiError(error: unknown): never {
  if (error instanceof HTTPError) {
    throw new ApiError(error.response.status, readApiProblem(error.data))
  }
  throw error
}

/** Undefined for an answer without text: neither its status nor its headers tell for certain. */
export async function readContent<T>(pending: Promise<Response>): Promise<T | undefined> {
  const text = await (await pending).text()
  return text.trim() === '' ? undefined : putInPlace(JSON.parse(text))
}

/** Resolves to undefined for an empty body: include it in `T` where this can happen. */
export async function readJson<T>(pending: Promise<Response>): Promise<T> {
  try {
    return (await readContent<T>(pending)) as T
  } catch (error) {
    return toApiError(error)
  }
}

/** The service may answer without a body when a list is empty. */
export async function readList<Item>(pending: Promise<Response>): Promise<Item[]> {
  return (await readJson<Item[] | null | undefined>(pending)) ?? []
}

/** Reads an answer's JSON; null for a 404 or an empty answer. */
export async function readJsonOrNull<T>(pending: Promise<Response>): Promise<T | null> {
  try {
    return (await readJson<T | undefined>(pending)) ?? null
  } catch (error) {
    if (error instanceof ApiError && error.isNotFound) return null
    throw error
  }
}

/** For deletions: what is gone already counts as deleted, since an earlier answer may have been lost. */
export async function readGone(pending: Promise<Response>): Promise<void> {
  await readJsonOrNull(pending)
}

export async function readText(pending: Promise<Response>): Promise<string> {
  try {
    return await (await pending).text()
  } catch (error) {
    return toApiError(error)
  }
}

export async function readVoid(pending: Promise<Response>): Promise<void> {
  try {
    await pending
  } catch (error) {
    toApiError(error)
  }
}

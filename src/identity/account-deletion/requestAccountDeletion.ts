/*
 * Requests the deletion of the signed-in person's account and gets hold of a receipt even if
 * answers are lost. The keys are stored before the first attempt, so a later call by the same
 * person can reuse them. A refusal is thrown to the caller; otherwise the caller passes the
 * receipt to `saveReceiptAndTerminate`, which ends the session.
 */
import { ApiError, isNetworkFailure } from '@/core/errors'
import { getIdentitySignal } from '@/core/identityChange'
import type { DeletionReceipt } from '@/domain/accountDeletion'

import { useAuthStore } from '../authStore'
import { accountDeletionsApi, type AccountRole } from './api'
import { accountDeletionReceiptStore, type ReceiptFields } from './receiptStore'
import { computeRecoveryHash } from './secrets'

const MOST_ATTEMPTS = 4

interface AccountDeletion {
  role: AccountRole
  password: string
  confirmation: string
}

const isAlreadyRequested = (error: unknown): boolean =>
  error instanceof ApiError &&
  error.isConflict &&
  error.problem?.error_code === 'Accounts.DeletionAlreadyRequested'

/** Failures after which the deletion may have been requested all the same. */
const isLostAnswer = (error: unknown): boolean =>
  error instanceof ApiError ? [500, 502, 504].includes(error.status) : isNetworkFailure(error)

/**
 * Repeats the request with the same key after lost answers, then reads the receipt of the existing request.
 */
export async function requestAccountDeletion({
  role,
  password,
  confirmation,
}: AccountDeletion): Promise<ReceiptFields> {
  // Taken before the first `await`, so it belongs to the identity that asked: a change of identity
  // aborts the calls that follow.
  const signal = getIdentitySignal()
  const { idempotencyKey, recoverySecret } = await accountDeletionReceiptStore.prepare(
    useAuthStore().user?.identityId ?? null,
  )
  const recoveryHash = await computeRecoveryHash(recoverySecret)
  // For a client the condition is `false`, and spreading that adds no field.
  const request = { password, ...(role === 'trainer' && { confirmation }), recoveryHash }

  let existingRequest = false
  // Left by a receipt, a thrown refusal, a conflict, or four lost answers; the last two go on to
  // `mine`.
  for (let attempt = 1; attempt <= MOST_ATTEMPTS && !existingRequest; attempt += 1) {
    try {
      return await accountDeletionsApi.request(role, idempotencyKey, request, signal)
    } catch (error) {
      existingRequest = isAlreadyRequested(error)
      if (!existingRequest && !isLostAnswer(error)) throw error
    }
  }

  const receipt: DeletionReceipt = await accountDeletionsApi
    .mine(signal)
    .catch(() => accountDeletionsApi.recover(recoverySecret, signal))
  return existingRequest ? { ...receipt, existingRequest } : receipt
}

export async function saveReceiptAndTerminate(receipt: ReceiptFields): Promise<void> {
  // Stored first: if that fails, the error leaves the session as it is, and the token is not lost
  // with it.
  await accountDeletionReceiptStore.saveReceipt(receipt)
  await useAuthStore().terminateForAccountDeletion({ redirectPath: '/account-deletion/confirmed' })
}

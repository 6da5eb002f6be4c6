import type { DeletionStage } from '@/domain/accountDeletion'

import { removeClient } from '../clients/removeClient'
import { clientOf, trainerOf } from '../people'
import { table, type Row, type Store } from '../store'
import { removeTrainer } from '../trainers/removeTrainer'
import { accounts } from './accounts'

/** The progress of an account's deletion. Its id is the account's. */
export interface AccountDeletion extends Row {
  stage: DeletionStage
  stageSince: number
  statusToken: string
  recoveryHash: string
}

interface Step {
  next: DeletionStage
  /**
   * Milliseconds after the previous stage. The first stage leaves time for repeating a request with a lost
   * answer.
   */
  after: number
  work?: (accountId: string) => void
}

export const accountDeletions = table<AccountDeletion>('accountDeletions')

function purge(accountId: string): void {
  const trainer = trainerOf(accountId)
  const client = clientOf(accountId)
  if (trainer) removeTrainer(trainer)
  if (client) removeClient(client.id)
}

const STEPS: Partial<Record<DeletionStage, Step>> = {
  Requested: { next: 'Quiesced', after: 3000, work: (accountId) => accounts.remove(accountId) },
  Quiesced: { next: 'Purging', after: 500 },
  Purging: { next: 'ExternalCleanup', after: 500, work: purge },
  ExternalCleanup: { next: 'Completed', after: 500 },
}

export function enterStage(accountId: string, stage: DeletionStage): void {
  accountDeletions.update(accountId, { stage, stageSince: Date.now() })
}

function goOn({ id, stage, stageSince }: AccountDeletion): void {
  const step = STEPS[stage]
  if (!step || Date.now() - stageSince < step.after) return
  step.work?.(id)
  enterStage(id, step.next)
}

/** Carries out requested deletions in the background, also after a restart. */
export function workOnDeletions(store: Store): void {
  const visit = (id: string, work: (deletion: AccountDeletion) => void): Promise<void> =>
    store.transaction(async () => {
      const deletion = accountDeletions.get(id)
      if (deletion) work(deletion)
      return true
    })

  const tell = (error: unknown): void => console.error('Account deletion', error)
  const timer = setInterval(() => {
    for (const { id } of accountDeletions.all()) {
      visit(id, goOn)
        .catch((error: unknown) => {
          tell(error)
          return visit(id, () => enterStage(id, 'Failed'))
        })
        .catch(tell) // with a full disk, the failure can't be stored either
    }
  }, 250)
  timer.unref()
}

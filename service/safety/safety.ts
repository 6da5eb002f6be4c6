/*
 * Stores who has blocked whom between a trainer and a client, and holds the table of safety
 * reports. Each side has its own flag, and one flag is enough to block the relationship. Reading
 * and writing both go through blockOf, which supplies an unblocked default for pairs without a
 * row.
 */
import type { SafetyRelationship } from '@/domain/safety'

import type { ClientRow } from '../people'
import { table, type Row } from '../store'

/** A block between a trainer and a client. Its id contains both, so a new trainer isn't blocked. */
interface Block extends Row {
  clientId: string
  byTrainer: boolean
  byClient: boolean
}

export interface SafetyReport extends Row {
  accountId: string
  clientId: string | null
  isComplaint: boolean
  message: string
  createdOnUtc: string
}

/**
 * The values are also the names of the flags in Block, so a side can be used directly as a key.
 */
type Side = 'byTrainer' | 'byClient'

export const blocks = table<Block>('blocks')
export const safetyReports = table<SafetyReport>('safetyReports')

/**
 * The default isn't stored here; a row first appears when setBlock is called.
 */
function blockOf({ id: clientId, trainerId }: ClientRow): Block {
  const id = `${trainerId} ${clientId}`
  return blocks.get(id) ?? { id, clientId, byTrainer: false, byClient: false }
}

export function isBlocked(client: ClientRow): boolean {
  const { byTrainer, byClient } = blockOf(client)
  return byTrainer || byClient
}

export function relationshipOf(client: ClientRow, side: Side): SafetyRelationship {
  const block = blockOf(client)
  const otherSide = side === 'byTrainer' ? 'byClient' : 'byTrainer'
  return {
    isBlocked: isBlocked(client),
    blockedByMe: block[side],
    blockedByOther: block[otherSide],
  }
}

export function setBlock(client: ClientRow, side: Side, blocked: boolean): void {
  // Copying the current row keeps the other side's flag. Lifting a block sets the flag to false
  // and leaves the row in place.
  blocks.put({ ...blockOf(client), [side]: blocked })
}

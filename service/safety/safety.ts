import type { SafetyRelationship } from '@/domain/safety'

import type { ClientRow } from '../people'
import { table, type Row } from '../store'

/** Who of a trainer and a client has blocked the other; a new trainer begins with a clean sheet. */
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

type Side = 'byTrainer' | 'byClient'

export const blocks = table<Block>('blocks')
export const safetyReports = table<SafetyReport>('safetyReports')

const blockId = ({ trainerId, id }: ClientRow): string => `${trainerId} ${id}`

export function relationshipOf(client: ClientRow, side: Side): SafetyRelationship {
  const { byTrainer = false, byClient = false } = blocks.get(blockId(client)) ?? {}
  const isMine = side === 'byTrainer' ? byTrainer : byClient
  const isTheirs = side === 'byTrainer' ? byClient : byTrainer
  return { isBlocked: isMine || isTheirs, blockedByMe: isMine, blockedByOther: isTheirs }
}

export function setBlock(client: ClientRow, side: Side, blocked: boolean): void {
  const id = blockId(client)
  const block = blocks.get(id) ?? { id, clientId: client.id, byTrainer: false, byClient: false }
  blocks.put({ ...block, [side]: blocked })
}

/*
 * Describes how a program can be created, and supplies the readiness check and the creating step
 * of two ways. `useCommonWays` leaves out labels and success texts, which a caller has to add to
 * get a full `CreationWay`. The period is kept apart from the draft and merged into the request on
 * sending.
 */
import type { ProgramPeriod } from '@/domain/programRequests'

import { useAssignProgramFromTemplate, useCreateProgramFromScratch } from '../../mutations'
import type { ProgramDraft } from '../../programDraft'

export type CreationWayId = 'copy' | 'from-template' | 'from-scratch'

export interface CreationWay {
  label: string
  submitLabel: string
  isReady: (draft: ProgramDraft) => boolean
  create: (draft: ProgramDraft, period: ProgramPeriod) => Promise<unknown>
  success?: { title: string; description?: string }
}

/** Ways of creating a program, in display order. */
export type CreationWays = Readonly<Record<CreationWayId, CreationWay>>

/**
 * A name of spaces alone doesn't count, in keeping with the trimming before it is sent.
 */
export const isNamed = ({ name }: ProgramDraft): boolean => name.trim() !== ''

/** Ways of creating a program that are offered for the first program and for later ones. */
export function useCommonWays(getClientId: () => string) {
  const { mutateAsync: createFromScratch } = useCreateProgramFromScratch()
  const { mutateAsync: assignTemplate } = useAssignProgramFromTemplate()

  // The client's id is read when a program is created, not at setup, so a changed client is
  // respected.
  return {
    fromScratch: {
      isReady: isNamed,
      create: ({ name, splitId }, period) =>
        createFromScratch({ clientId: getClientId(), name: name.trim(), splitId, ...period }),
    },
    fromTemplate: {
      isReady: ({ templateId }) => templateId !== '',
      create: ({ templateId }, period) =>
        assignTemplate({ clientId: getClientId(), templateId, ...period }),
    },
  } satisfies Record<string, Pick<CreationWay, 'isReady' | 'create'>>
}

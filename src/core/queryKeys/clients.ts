/*
 * Builds the cache keys for a trainer's clients and their progress. `group` derives the second
 * element from the property name and adds `all`, while `key` takes a prefix written out by hand
 * where the name alone would not give the wanted nesting. Both put the arguments last, so a
 * shorter key reaches the longer ones on invalidation: `progress.all()` also covers the cardio and
 * mobility keys, which share its first element.
 */
import { client, clientToday, filters, given, group, id, key, nothing, today } from './build'

/** Only `trainer-client` needs a client id. */
type ProgressMode = 'trainer-client' | 'self' | 'client-self'

/**
 * A missing client id stays in the key as an empty last element, unlike with `given`, so such a
 * key is no prefix of the keys with an id.
 */
const exerciseProgress = (mode: ProgressMode, exerciseId: string, clientId?: string | null) => [
  mode,
  exerciseId,
  clientId,
]

const templateLists = { list: nothing, detail: id }

/**
 * `progress.weightTrend('c1', 's')` gives ["progress", "weight-trend", "c1", "s"]; without the
 * scope it ends at "c1" and matches every scope of that client. Attachments put the client id
 * before the kind, so lists and contents of one client share a prefix.
 */
export const clientKeys = {
  safety: group(['safety'], { relationship: client }),
  clients: group(['clients'], { list: filters, detail: client, invitations: client }),
  athletes: group(['athletes'], { detail: client }),
  clientDrafts: group(['client-drafts'], { list: filters, detail: id }),
  clientAttachments: {
    all: key(['client-attachments'], nothing),
    list: key(['client-attachments'], (clientId: string) => [clientId, 'list']),
    detail: key(['client-attachments'], (clientId: string, attachmentId: string) => [
      clientId,
      'detail',
      attachmentId,
    ]),
    content: key(['client-attachments'], (clientId: string, attachmentId: string) => [
      clientId,
      'content',
      attachmentId,
    ]),
  },
  checkins: group(['checkins'], { list: client, detail: id }),
  checkinTemplates: group(['checkin-templates'], templateLists),
  questionnaires: {
    ...group(['questionnaires'], { templates: nothing, responses: client }),
    templateDetail: key(['questionnaires', 'templates'], id),
  },
  poseTemplates: group(['pose-templates'], { list: nothing }),
  nutrition: group(['nutrition'], { plan: client, macrosHistory: client }),
  progress: {
    ...group(['progress'], {
      weights: clientToday,
      weightTrend: clientToday,
      weightAverage: clientToday,
      measurements: clientToday,
      photos: client,
      dailyTarget: client,
      dailySteps: clientToday,
    }),
    cardioExercises: key(
      ['progress', 'cardio', 'exercises'],
      (mode: ProgressMode, clientId?: string | null) => [mode, clientId],
    ),
    cardioProgress: key(['progress', 'cardio', 'data'], exerciseProgress),
    cardioRecords: key(['progress', 'cardio', 'records'], exerciseProgress),
    mobilityCompliance: key(
      ['progress', 'mobility'],
      (mode: ProgressMode, clientId: string | null | undefined, days: number) => [
        mode,
        clientId,
        days,
      ],
    ),
  },
  dashboard: group(['dashboard'], {
    summary: today,
    redFlagEpisodes: (filters: object, queryScope?: string | null) => [
      filters,
      ...given(queryScope),
    ],
  }),
  analytics: { data: key(['analytics'], today) },
}

/*
 * Answers a trainer's search across clients, their programs, program templates, exercises and
 * pages. Each category has a function that turns its records into candidates of one common shape,
 * limited to what the signed-in trainer may see. The function pick then filters, ranks and
 * shortens each list separately, so the limit applies to each category and not to the whole
 * answer.
 */
import * as z from 'zod'

import { CLIENT_STATUS_LABELS } from '@/domain/client'
import { MUSCLE_GROUP_LABELS } from '@/domain/exercise'
import { SPLIT_LABELS } from '@/domain/program'
import type { GlobalSearchAnswer, GlobalSearchCategory, GlobalSearchItem } from '@/domain/search'

import { createRoutes, readQuery } from '../api/http'
import { signedInTrainer } from '../api/people'
import { libraryOf } from '../exercises/library'
import { containsWords, plain } from '../exercises/search'
import { clients, fullName } from '../people'
import { programs, templates } from '../programs/programs'
import { searchablePages } from './pages'

/**
 * Counted after trimming, so one letter between spaces is still too short.
 */
const SHORTEST_TEXT = 2

/**
 * The limit arrives as text and is converted: "7" becomes 7, while "0", "51" and "2.5" are
 * rejected.
 */
const query = z.strictObject({
  q: z.string().trim().default(''),
  limit: z.coerce.number().int().min(1).max(50).default(5),
})

/**
 * Serves only for matching; pick leaves the words out of the items it returns.
 */
interface Candidate extends GlobalSearchItem {
  /** More words by which people find the entry. */
  words?: string
}

/** Names that begin with the text come before those that only contain it. */
function pick(candidates: Candidate[], text: string, limit: number): GlobalSearchItem[] {
  // Only the title counts here, so an entry found through its extra words comes later. The sort is
  // stable and keeps the order within both groups, and it runs before the cut so that the limit
  // drops the weaker matches first.
  const isFirst = ({ title }: Candidate) => plain(title).startsWith(plain(text))
  return candidates
    .filter(({ title, words = '' }) => containsWords(`${title} ${words}`, text))
    .sort((a, b) => Number(isFirst(b)) - Number(isFirst(a)))
    .slice(0, limit)
    .map(({ id, title, subtitle, meta }) => ({ id, title, subtitle, meta }))
}

function findClients(trainerId: string): Candidate[] {
  return clients
    .filter((client) => client.trainerId === trainerId)
    .map((client) => ({
      id: client.id,
      title: fullName(client),
      subtitle: CLIENT_STATUS_LABELS[client.statusId],
    }))
}

function findExercises(trainerId: string): Candidate[] {
  return libraryOf(trainerId).map(({ id, name, muscleGroupIds }) => {
    const muscleGroups = muscleGroupIds.map((id) => MUSCLE_GROUP_LABELS[id]).join(', ')
    // Without muscle groups the joined text is empty, and undefined makes the JSON omit the
    // subtitle.
    return { id, title: name, subtitle: muscleGroups || undefined }
  })
}

function findTemplates(trainerId: string): Candidate[] {
  return templates
    .filter((template) => template.trainerId === trainerId)
    .map(({ id, name, splitId }) => ({ id, title: name, subtitle: SPLIT_LABELS[splitId] }))
}

function findPrograms(trainerId: string): Candidate[] {
  return programs.all().flatMap(({ id, name, clientId }) => {
    // A program is tied to a trainer only through its client. Without a client the comparison
    // fails, so the program is left out.
    const client = clients.get(clientId ?? '')
    if (client?.trainerId !== trainerId) return []
    // The owner's name is also a search word, so typing a client's name finds that client's
    // programs.
    const owner = fullName(client)
    return { id, title: name, subtitle: owner, words: owner, meta: { clientId: client.id } }
  })
}

const findPages = (): Candidate[] =>
  searchablePages.map(({ title, route, words }) => ({ id: route, title, words, meta: { route } }))

/**
 * The order here is the order of the categories in the answer.
 */
const categories: [
  category: GlobalSearchCategory['category'],
  categoryLabel: string,
  find: (trainerId: string) => Candidate[],
][] = [
  ['clients', 'Клиенты', findClients],
  ['assignedPrograms', 'Программы клиентов', findPrograms],
  ['programTemplates', 'Шаблоны программ', findTemplates],
  ['exercises', 'Упражнения', findExercises],
  ['navigation', 'Разделы', findPages],
]

export const routes = createRoutes()

routes.get('/search', (context) => {
  const trainer = signedInTrainer(context)
  const { q, limit } = readQuery(context, query)
  // For a text that is too short the find functions don't even run. All categories are then empty
  // and get filtered out below, so the answer is an empty list and not an error.
  const found = categories.map(([category, categoryLabel, find]) => ({
    category,
    categoryLabel,
    items: q.length < SHORTEST_TEXT ? [] : pick(find(trainer.id), q, limit),
  }))
  const answer: GlobalSearchAnswer = { categories: found.filter(({ items }) => items.length > 0) }
  return context.json(answer)
})

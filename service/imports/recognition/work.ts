/*
 * Turns the cells of one exercise's row into figures. readWork tidies each cell and looks for a
 * whole scheme with readScheme, unless the column's role rules that out; otherwise it falls back
 * to the reader for that role. Each cell gives a partial reading, and the first reading that holds
 * a figure supplies it, so the order of the cells settles conflicts. Texts with words besides
 * units are also kept as remarks, even when figures were read from them.
 */
import type { Role } from './columns'
import {
  readNumbers,
  readRepetitions,
  readSeconds,
  readWeights,
  tidy,
  toNumber,
  type Range,
} from './measures'

/** An exercise's sets in a table. Lists have one value for all sets, or one for each. */
export interface Work {
  sets: number | undefined
  reps: Range[]
  weights: number[]
  seconds: number | undefined
  meters: number | undefined
  restSeconds: number | undefined
  rpe: number | undefined
  rir: number | undefined
}

type Reading = Partial<Work>

/** "3x", "3 по" or "3 подхода по", followed by the repetitions. */
const SETS =
  /(?<![\d.,])(\d{1,2}) *(?:x|по(?![а-я])|(?:подх|сет)[а-я]*\.?(?: *(?:x|по(?![а-я])))?) *(?=\d|мак|max|до )/
/**
 * The order here is load, repetitions, sets: "60x10x3" is 3 sets of 10 with 60.
 */
const LOAD_FIRST = /(?<![\d.,])(\d+(?:[.,]\d+)?)x(\d+)x(\d+)/
const HEAVIEST_COUNT = 20
const MOST_SETS = 20

function readAmount(text: string): Reading {
  const [, distance, unit] = /^(\d+(?:[.,]\d+)?) *(км|м)(?![а-я])/.exec(text) ?? []
  // Must come before the time check. The lookahead in the pattern keeps "10 мин" from being read
  // as 10 metres; "2 км" gives 2000.
  if (distance) return { meters: toNumber(distance) * (unit === 'км' ? 1000 : 1) }
  if (/^[\d.,: -]+(сек|sec|с(?![а-я])|мин|min|")|^\d+:\d\d/.test(text)) {
    return { seconds: readSeconds(text) }
  }
  const reps = readRepetitions(text)
  return reps.length > 0 ? { reps } : {}
}

/** Finds sets, repetitions and load, such as "3x8-10x60 кг", within a text. */
export function readScheme(text: string): { start: number; reading: Reading } | null {
  const [whole, load = '', reps, lastSets] = LOAD_FIRST.exec(text) ?? []
  // Only a first number above 20 is taken for a load. "3x10x60" fails this test and is read below
  // as 3 sets of 10 with 60.
  if (whole && toNumber(load) > HEAVIEST_COUNT) {
    const reading = {
      sets: Number(lastSets),
      reps: readRepetitions(reps ?? ''),
      weights: [toNumber(load)],
    }
    return { start: text.indexOf(whole), reading }
  }
  const scheme = SETS.exec(text)
  if (!scheme) return null
  const [, rest] = /(?:отдых|пауза)(.*)/.exec(text) ?? []
  // Ignores a second exercise in the same cell: "3х20 + планка 3х40 сек".
  const [first = ''] = text.slice(scheme.index + scheme[0].length).split('+')
  const [amount = '', weight] = first.split(/x|@/)
  // A number directly before "кг" within the amount wins over what follows "x" or "@": both
  // "3x10x60" and "3x10 60 кг" give 60.
  const [kilos = weight] = /[\d.,/-]+(?= *(?:кг|kg))/.exec(amount) ?? []
  const reading = {
    ...readAmount(amount),
    sets: Number(scheme[1]),
    ...(kilos && { weights: readWeights(kilos) }),
    ...(rest && { restSeconds: readSeconds(rest) }),
  }
  // The index refers to the text passed in. readExercise cuts the exercise's name off at this
  // point.
  return { start: scheme.index, reading }
}

/**
 * Reads "3/12" as 3 sets of 12. Without the slash, the text is an amount alone.
 */
function readPair(text: string): Reading {
  const [, sets, amount] = /^(\d{1,2}) *\/ *(\d.*)$/.exec(text) ?? []
  return sets && amount ? { ...readAmount(amount), sets: Number(sets) } : readAmount(text)
}

const readers: Partial<Record<Role, (text: string) => Reading>> = {
  scheme: readPair,
  // A number alone is the load: sets and repetitions are in other columns.
  week: (text) =>
    /^\d+([.,]\d+)?$/.test(text) ? { weights: readWeights(text) } : readAmount(text),
  sets: (text) => ({ sets: readNumbers(text)[0] }),
  reps: readAmount,
  weight: (text) => ({ weights: readWeights(text) }),
  rest: (text) => ({ restSeconds: readSeconds(text) }),
  time: (text) => ({ seconds: readSeconds(text) }),
  rpe: (text) => ({ rpe: readNumbers(text)[0] }),
  rir: (text) => ({ rir: readNumbers(text)[0] }),
}

const UNITS =
  /подх[а-я]*|сет[а-я]*|повт[а-я]*|раза?|кг|kg|сек[а-я]*|мин[а-я]*|sec|min|км|отдых|пауза|по/g

/**
 * Units are removed first, so "10 сек" is no remark, while "10 на ногу" is one.
 */
const hasRemark = (text: string): boolean => /[a-zа-я]{2}|[%+(]|^-/.test(text.replaceAll(UNITS, ''))

/** In these columns, "10х20" doesn't mean ten sets. */
const NO_SCHEME = new Set<Role>(['weight', 'note', 'oneSet'])

/** Reads an exercise's cells. Texts that aren't figures go to its note. */
export function readWork(cells: readonly { role: Role; text: string }[]) {
  const remarks: string[] = []
  const readings = cells.flatMap(({ role, text }) => {
    const plainText = tidy(text)
    // The load's reader has no place for repetitions, so a weight such as "60x10" is also kept
    // whole in the note.
    const isPair = role === 'weight' && plainText.includes('x')
    if (role === 'note' || isPair || hasRemark(plainText))
      remarks.push(role === 'weight' ? `Вес: ${text}` : text)
    const scheme = NO_SCHEME.has(role) ? null : readScheme(plainText)
    return scheme?.reading ?? readers[role]?.(plainText) ?? []
  })
  const find = <Key extends keyof Work>(key: Key): Reading[Key] =>
    readings.find((reading) => reading[key] !== undefined)?.[key]

  const reps = find('reps') ?? []
  const weights = find('weights') ?? []
  const listed = Math.max(reps.length, weights.length)
  // Without a count of sets, several listed values imply it: repetitions of 12, 10 and 8 make 3
  // sets.
  const sets = find('sets') ?? (listed > 1 ? listed : undefined)
  // Keeps a list only if it has one value for each set; otherwise its first value stands for all.
  // Two weights for 3 sets shrink to the first.
  const fit = <T>(list: T[]): T[] => (list.length === sets ? list : list.slice(0, 1))
  // A count of 0 or above 20 is left out, though the lists were fitted to the count as read.
  const work: Work = {
    sets: sets && sets <= MOST_SETS ? sets : undefined,
    reps: fit(reps),
    weights: fit(weights),
    seconds: find('seconds'),
    meters: find('meters'),
    restSeconds: find('restSeconds'),
    rpe: find('rpe'),
    rir: find('rir'),
  }
  return { work, remarks }
}

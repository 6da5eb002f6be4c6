import { plain } from '../exercises/search'
import { foods, isVisible, type Eater, type FoodRow } from './foods'

/** Ignores punctuation: "2,5 %", "2.5%" and "2,5" give the same words. */
const readWords = (text: string): string[] => plain(text).match(/[\p{L}\p{N}]+/gu) ?? []

const ENDING =
  /(?<=^.{3,})(ица|ицы|иная|иный|иное|ина|ины|ец|цы|цов|ами|ями|ов|ев|ей|[ыио]й|[ая]я|[ое]е|[ыи]е|[аеиоуыьюя])$/

type Match = (written: string, typed: string) => boolean

const holds: Match = (written, typed) => written.includes(typed)

/** Compares without endings: "яйца" matches "яйцо", and "курица" matches "куриная". */
const isAkin: Match = (written, typed) => written.startsWith(typed.replace(ENDING, ''))

/**
 * Names that begin with the text come first. Within both groups: own foods, then basic, then packaged ones.
 */
export function searchFoods(eater: Eater, term: string): FoodRow[] {
  const typed = readWords(term)
  const [first = ''] = typed
  if (first === '') return []
  const visible = foods
    .filter((food) => isVisible(food, eater))
    .map((food) => {
      const { names, brand, ownerId } = food
      const written = readWords([...Object.values(names), brand].join(' '))
      const place = written[0]?.startsWith(first) ? 0 : 3
      const isOwn = ownerId !== null
      return { food, written, rank: place + (isOwn ? 0 : brand === null ? 1 : 2) }
    })
    .sort((a, b) => a.rank - b.rank)
  const find = (match: Match): FoodRow[] =>
    visible
      .filter(({ written }) => typed.every((word) => written.some((other) => match(other, word))))
      .map(({ food }) => food)
  const found = find(holds)
  return found.length > 0 ? found : find(isAkin)
}

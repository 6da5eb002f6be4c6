import { tidy } from './measures'

/** The role of a column by its header. The first match counts. */
const ROLES = {
  name: /^(упр|движени|название|наименование|exercise)/,
  note: /^(коммент|примеч|замет|пометк|техника|описание|note|comment)/,
  rir: /^rir|в запасе/,
  rpe: /^rpe/,
  week: /^(неделя|нед\.?|week) *\d|^\d+ *(-?я )?нед/,
  scheme: /(подх|сет|sets).*(повт|раз|reps)|^(схема|план|задание)$/,
  /** Columns for single sets. "60х10" and "10х60" are both usual there, so the cells stay text. */
  oneSet: /^(подход|сет|set) *[№#]? *\d|^\d+ *(-?[а-я]{1,2} )?(подход|сет)/,
  sets: /подх|^сет|^серии|^sets/,
  reps: /повт|^раз|^reps/,
  rest: /^отдых|^пауза|^rest/,
  weight: /^(рабочий |раб\. ?)?вес|^нагрузка|^отягощение|^weight|^кг$/,
  time: /^(время|длительность|продолжительность|минут|секунд|time)/,
  day: /^(день|тренировка|дата|day|date)( недели)?$/,
} as const

export type Role = keyof typeof ROLES

export interface Column {
  role: Role
  /** The header's unit of time, for cells that contain only a number. */
  unit: string
}

export type Columns = readonly (Column | undefined)[]

const isKnownRole = (word: string): word is Role => word in ROLES
const roles = Object.keys(ROLES).filter(isKnownRole)
const workRoles: readonly Role[] = ['name', 'week', 'scheme', 'oneSet', 'sets', 'reps']

function readColumn(text: string): Column | undefined {
  const header = tidy(text)
  const role = header.length <= 40 ? roles.find((role) => ROLES[role].test(header)) : undefined
  return role && { role, unit: /мин|сек/.exec(header)?.[0] ?? '' }
}

/** Null unless the row names at least two columns: a single such word may occur in any row. */
export function readHeader(cells: readonly string[]): Columns | null {
  const columns = cells.map(readColumn)
  const found = columns.flatMap((column) => column?.role ?? [])
  return found.length > 1 && found.some((role) => workRoles.includes(role)) ? columns : null
}

/** For headers in two rows, such as weeks above their columns: the lower row is preferred. */
export function mergeHeaders(upper: Columns, lower: Columns): Columns {
  return Array.from({ length: Math.max(upper.length, lower.length) }, (_, at) => {
    const above = upper[at]
    return lower[at] ?? (above?.role === 'week' ? undefined : above)
  })
}

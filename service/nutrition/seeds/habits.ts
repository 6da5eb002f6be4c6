import { poorInProtein, type Menu } from './menus'

/** How somebody keeps their diary; days are counted back from today, as for a `Person`. */
export interface Habits {
  /** The share of recorded days. */
  diligence: number
  menu?: Menu
  /** The eaten share of the target by weekday, from Sunday. 0 means no record. */
  week?: readonly number[]
  /** Enters daily totals, with or without nutrients. */
  total?: 'calories' | 'macros'
  /** The person recorded nothing between these numbers of days before today. */
  gap?: [from: number, to: number]
  /** Has had breakfast today already. */
  isEarly?: true
}

const uneven = [1.34, 1.02, 0.96, 0, 0.78, 0.99, 1.18]

/** Habits by the person's key. Other people have no diary. */
export const diaries: Readonly<Record<string, Habits>> = {
  marina: { diligence: 0.93 },
  anna: { diligence: 0.96 },
  demo: { diligence: 1, week: uneven, isEarly: true },
  dmitry: { diligence: 0.94, isEarly: true },
  ekaterina: { diligence: 1, week: [1.1, 0.95, 0, 1.04, 0.92, 0.64, 1.3] },
  sergey: { diligence: 0.9, total: 'macros' },
  olga: { diligence: 0.95, menu: poorInProtein },
  natalya: { diligence: 0.85 },
  artyom: { diligence: 0.95, gap: [6, 0] },
  yulia: { diligence: 1, isEarly: true },
  igor: { diligence: 0.95, gap: [12, 4] },
  grigory: { diligence: 0.9, total: 'calories' },
  viktoria: { diligence: 0.9 },
  anton: { diligence: 0.9 },
  ilya: { diligence: 0.9 },
  kira: { diligence: 0.85, total: 'calories' },
}

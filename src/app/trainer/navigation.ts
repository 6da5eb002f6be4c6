/*
 * Builds each menu entry once and arranges the entries into the sidebar, the bottom bar and the
 * sheet. The menus share these entries, so a changed label, icon or path reaches each menu that
 * lists the entry. Where a menu needs a tour anchor, it takes a copy with the anchor added, and
 * the shared entry stays without one.
 */
import {
  Bell,
  ChartColumn,
  ClipboardCheck,
  ClipboardPen,
  Flame,
  House,
  LifeBuoy,
  Trophy,
  UserPlus,
  Utensils,
} from '@lucide/vue'
import type { Component } from 'vue'

import { SECTION_ICONS } from '@/search/sectionIcons'

export interface NavigationEntry {
  label: string
  icon: Component
  to: string
  /** Paths on which the entry is marked as current. */
  pattern: RegExp
  /** The data-tour name by which the product tour finds the entry. */
  tourAnchor?: string
}

export interface NavigationGroup {
  label: string
  entries: NavigationEntry[]
}

/**
 * The pattern is a plain prefix: `/clients` also matches `/clients/42/program`. The path enters
 * the expression unescaped, so it must not contain characters with a special meaning there.
 */
const section = (label: string, icon: Component, to: string): NavigationEntry => ({
  label,
  icon,
  to,
  pattern: new RegExp(`^${to}`),
})

/**
 * As a prefix, `/` would match every path and mark this entry on all pages, so the pattern accepts
 * the bare root only.
 */
const home = { ...section('Главная', House, '/'), pattern: /^\/$/ }
const launch = section('Запись', ClipboardPen, '/workout-launch')
const analytics = section('Аналитика', ChartColumn, '/analytics')
const results = section('Результаты', Trophy, '/results')
const clients = section('Клиенты', SECTION_ICONS.clients, '/clients')
const invitations = section('Приглашения', UserPlus, '/onboarding-links')
const programs = section('Программы', SECTION_ICONS.programs, '/programs')
const exercises = section('Упражнения', SECTION_ICONS.exercises, '/exercises')
/**
 * The lookahead leaves two subpaths to the nutrition entry: `/self-training/progress` matches
 * here, `/self-training/nutrition` doesn't. A subpath added to one of the two patterns belongs in
 * the other as well, or both entries are marked.
 */
const ownTraining = {
  ...section('Моя тренировка', Flame, '/self-training'),
  pattern: /^\/self-training(?!\/(?:food-diary|nutrition))/,
}
/**
 * The link opens the food diary, but the entry is also marked on the sibling path
 * `/self-training/nutrition`.
 */
const ownNutrition = {
  ...section('Моё питание', Utensils, '/self-training/food-diary'),
  pattern: /^\/self-training\/(?:food-diary|nutrition)/,
}
const checkIns = section('Чек-ины', ClipboardCheck, '/checkin-templates')
const questionnaires = section('Анкеты', SECTION_ICONS.questionnaires, '/questionnaires')
const notifications = section('Уведомления', Bell, '/notifications')
const settings = section('Настройки', SECTION_ICONS.settings, '/settings')
const support = section('Поддержка', LifeBuoy, '/support')

export const SIDEBAR_GROUPS: NavigationGroup[] = [
  {
    label: 'Основное',
    entries: [
      home,
      launch,
      { ...analytics, tourAnchor: 'sidebar-analytics' },
      results,
      clients,
      invitations,
      programs,
      exercises,
      { ...ownTraining, tourAnchor: 'sidebar-self-training' },
      ownNutrition,
    ],
  },
  { label: 'Шаблоны', entries: [checkIns, questionnaires] },
  { label: 'Ещё', entries: [notifications, { ...settings, tourAnchor: 'sidebar-settings' }] },
]

export const BOTTOM_TABS: NavigationEntry[] = [
  { ...home, tourAnchor: 'mobile-nav-dashboard' },
  { ...launch, tourAnchor: 'mobile-nav-workout-launch' },
  { ...clients, tourAnchor: 'mobile-nav-clients' },
  { ...programs, tourAnchor: 'mobile-nav-programs' },
]

/** Entries for which the bottom bar has no room. */
export const SHEET_GROUPS: NavigationGroup[] = [
  {
    label: 'Инструменты',
    entries: [analytics, results, exercises, ownTraining, ownNutrition, invitations],
  },
  { label: 'Шаблоны', entries: [checkIns, questionnaires] },
  { label: 'Аккаунт', entries: [notifications, settings, support] },
]

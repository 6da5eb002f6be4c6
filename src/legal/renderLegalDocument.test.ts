/*
 * Renders small Markdown samples to real DOM elements and checks what legal pages depend on:
 * stable heading addresses, scrollable tables and the removal of unwanted markup.
 */
import { expect, test } from 'vitest'

import { renderLegalDocument } from './renderLegalDocument'

function renderElement(markdown: string): HTMLElement {
  const element = document.createElement('div')
  element.innerHTML = renderLegalDocument(markdown)
  return element
}

/**
 * Blank lines keep the headings separate, so the result has one id per given text, in the same
 * order.
 */
const headingIds = (...headings: string[]): string[] =>
  [...renderElement(headings.map((text) => `## ${text}`).join('\n\n')).children].map(({ id }) => id)

// A dash such as "—" is dropped and the spaces around it merge into one hyphen, whereas a typed
// hyphen stays and each space beside it becomes another, which gives three. These ids are link
// targets, so changing a rule breaks existing fragments.
test.each([
  ['1. ОБЩИЕ ПОЛОЖЕНИЯ', '1-общие-положения'],
  [
    '5.3. Обработка по **поручению** (модель «Тренер — Платформа»)',
    '53-обработка-по-поручению-модель-тренер-платформа',
  ],
  ['6.2. Письменная форма отзыва (email/почта)', '62-письменная-форма-отзыва-emailпочта'],
  ['Тренер - клиент', 'тренер---клиент'],
])('the heading "%s" has the address "%s"', (heading, id) => {
  expect(headingIds(heading)).toEqual([id])
})

test('equal headings and headings without a letter keep addresses of their own', () => {
  // The last two texts lose all their characters, so both fall back to `section` and are then
  // numbered like other duplicates.
  expect(headingIds('Сроки', 'Сроки', 'Сроки', '«—»', '…')).toEqual([
    'сроки',
    'сроки-1',
    'сроки-2',
    'section',
    'section-1',
  ])
})

test('a table scrolls in a region that the keyboard reaches, and no markup gets through', () => {
  const content = renderElement(
    'Текст <img src="x" onerror="alert(1)">\n\n| Срок |\n|---|\n| 30 дней |',
  )
  const region = content.querySelector('table')?.parentElement
  expect(region).toMatchObject({ className: 'legal-table-scroll', tabIndex: 0 })
  expect(region).toHaveAttribute('role', 'region')
  expect(region).toHaveAttribute('aria-label', 'Таблица документа')
  expect(content.innerHTML).not.toContain('onerror')
})

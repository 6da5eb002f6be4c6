/*
 * Defines the parts of a table as native elements with default classes and a slot name.
 */
import { styled } from '../styled'

export { default as Table } from './Table.vue'
export const TableHeader = styled('thead', 'table-header')
/**
 * Drops the bottom border that `TableRow` gives the last row.
 */
export const TableBody = styled('tbody', 'table-body', '[&_tr:last-child]:border-0')
export const TableRow = styled(
  'tr',
  'table-row',
  'border-b border-border in-[tbody]:hover:bg-canvas data-[state=selected]:bg-accent-dim',
)
/**
 * A column with a checkbox loses its right padding here and in `TableCell` alike, so that head and
 * cells stay aligned.
 */
export const TableHead = styled(
  'th',
  'table-head',
  'h-10 px-4 text-left text-xs font-semibold whitespace-nowrap text-ink-soft has-[[role=checkbox]]:pr-0',
)
export const TableCell = styled(
  'td',
  'table-cell',
  'h-14 px-4 whitespace-nowrap has-[[role=checkbox]]:pr-0',
)

import { ref, watch, type Ref } from 'vue'

import { isRecord, parseRecord } from '@/core/isRecord'
import { deviceValues } from '@/core/webStorage'

export const ZOOM_STEPS = [0.75, 1, 1.25] as const
export type Zoom = (typeof ZOOM_STEPS)[number]

/** Widths in pixels by column id, only for columns with a changed width. */
export type ColumnWidths = Readonly<Record<string, number>>

export interface SpreadsheetViewState {
  /** Hides empty rows and columns. */
  compact: boolean
  zoom: Zoom
  pinFirstColumn: boolean
  widths: ColumnWidths
}

function readWidths(kept: unknown): ColumnWidths {
  const widths = Object.entries(isRecord(kept) ? kept : {})
  return Object.fromEntries(
    widths.filter((entry): entry is [string, number] => typeof entry[1] === 'number'),
  )
}

function read(key: string): SpreadsheetViewState {
  const { compact, zoom, pinFirstColumn, widths } = parseRecord(deviceValues.read(key)) ?? {}
  return {
    compact: compact === true,
    zoom: ZOOM_STEPS.find((step) => step === zoom) ?? 1,
    pinFirstColumn: pinFirstColumn === true,
    widths: readWidths(widths),
  }
}

/** The view settings of a sheet, stored on the device. */
export function useKeptView(getName: () => string): Ref<SpreadsheetViewState> {
  const getKey = () => `spreadsheet-viewer:${getName()}`
  const state = ref(read(getKey()))
  watch(getKey, (key) => (state.value = read(key)), { flush: 'sync' })
  watch(state, (now) => deviceValues.write(getKey(), JSON.stringify(now)), { deep: true })
  return state
}

import { ramp } from '../ramp'
import { easeInOut } from './easing'

export type ToolKind = 'chat' | 'sheet' | 'folder' | 'canvas' | 'calc'

export interface Placement {
  /** Position in the square picture. */
  box: {
    top?: string
    right?: string
    bottom?: string
    left?: string
    width: string
    height: string
  }
  /** The way to the centre, in percent of the window's own size. */
  travel: { x: number; y: number }
  /** Rotation at the start position, in degrees. */
  tilt: number
}

export interface ToolWindowRow {
  kind: ToolKind
  title: string
  tone: string
  /** The part of the scroll progress, from 0 to 1, in which the window moves. */
  start: number
  end: number
  placement: Placement
  /** The start of the window's line in `HeroSignalMap`. */
  source: { x: number; y: number }
}

/** The windows in the order in which they move to the centre. */
export const toolWindows: ToolWindowRow[] = [
  {
    kind: 'chat',
    title: 'Telegram',
    tone: '#2aabee',
    start: 0.15,
    end: 0.45,
    placement: {
      box: { top: '0', left: '0', width: '44%', height: '38%' },
      travel: { x: 59, y: 81 },
      tilt: -4,
    },
    source: { x: 22, y: 19 },
  },
  {
    kind: 'sheet',
    title: 'Google Sheets',
    tone: '#0f9d58',
    start: 0.22,
    end: 0.55,
    placement: {
      box: { top: '4%', right: '0', width: '50%', height: '42%' },
      travel: { x: -50, y: 60 },
      tilt: 3,
    },
    source: { x: 75, y: 25 },
  },
  {
    kind: 'folder',
    title: 'Drive',
    tone: '#ffd04b',
    start: 0.3,
    end: 0.65,
    placement: {
      box: { bottom: '4%', left: '6%', width: '42%', height: '38%' },
      travel: { x: 55, y: -55 },
      tilt: 2,
    },
    source: { x: 27, y: 77 },
  },
  {
    kind: 'canvas',
    title: 'Canva',
    tone: '#00c4cc',
    start: 0.38,
    end: 0.75,
    placement: {
      box: { right: '4%', bottom: '0', width: '46%', height: '40%' },
      travel: { x: -55, y: -65 },
      tilt: -3,
    },
    source: { x: 73, y: 80 },
  },
  {
    kind: 'calc',
    title: 'Калькулятор КБЖУ',
    tone: '#c96442',
    start: 0.46,
    end: 0.85,
    placement: {
      box: { top: '30%', left: '28%', width: '40%', height: '32%' },
      travel: { x: 5, y: 19 },
      tilt: -1,
    },
    source: { x: 48, y: 46 },
  },
]

/** The window's eased progress from 0 to 1. */
export const easeWindow = ({ start, end }: ToolWindowRow, progress: number): number =>
  easeInOut(ramp(progress, start, end))

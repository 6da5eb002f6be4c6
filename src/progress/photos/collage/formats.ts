import type { Side } from '../chosenDates'

export type CollageFormat = 'post-4x5' | 'stories-9x16'

interface Place {
  x: number
  y: number
}

interface Sized extends Place {
  /** The font size, or the side length of a square. */
  size: number
}

/** All sizes in pixels of the picture. */
interface CollageLayout {
  width: number
  height: number
  /** The column for everything except the photos. */
  column: { x: number; width: number }
  frame: { width: number; height: number; border: number; shadow: number }
  photos: Record<Side, Place>
  pose: Sized
  weeks: Sized
  dates: Sized
  /** The y coordinate of the line above the web address. */
  rule: number
  logo: Sized
  address: Sized
}

export const COLLAGE_LAYOUTS: Record<CollageFormat, CollageLayout> = {
  'post-4x5': {
    width: 1080,
    height: 1350,
    column: { x: 32, width: 1016 },
    frame: { width: 500, height: 900, border: 2, shadow: 4 },
    photos: { before: { x: 32, y: 64 }, after: { x: 548, y: 64 } },
    pose: { x: 32, y: 24, size: 18 },
    weeks: { x: 540, y: 1074, size: 32 },
    dates: { x: 540, y: 1124, size: 24 },
    rule: 1176,
    logo: { x: 32, y: 1207, size: 32 },
    address: { x: 76, y: 1213, size: 28 },
  },
  'stories-9x16': {
    width: 1080,
    height: 1920,
    column: { x: 270, width: 540 },
    frame: { width: 540, height: 800, border: 3, shadow: 6 },
    photos: { before: { x: 270, y: 72 }, after: { x: 270, y: 896 } },
    pose: { x: 270, y: 32, size: 22 },
    weeks: { x: 540, y: 1718, size: 40 },
    dates: { x: 540, y: 1770, size: 32 },
    rule: 1830,
    logo: { x: 270, y: 1861, size: 36 },
    address: { x: 320, y: 1865, size: 36 },
  },
}

export const COLLAGE_FORMATS: readonly { id: CollageFormat; label: string }[] = [
  { id: 'post-4x5', label: 'Post 4:5' },
  { id: 'stories-9x16', label: 'Stories 9:16' },
]

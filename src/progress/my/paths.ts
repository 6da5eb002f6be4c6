/*
 * Holds two sets of API paths of the same shape, so that the requests in api.ts can serve either
 * area without knowing which.
 */
import { pathTo, type Path } from '@/core/path'

/** The API paths of a person's own progress. */
export interface OwnProgressPaths {
  weights: Path
  measurements: Path
  strength: Path
}

export const CLIENT_PATHS: OwnProgressPaths = {
  weights: pathTo`my/body-weights`,
  measurements: pathTo`my/measurements`,
  strength: pathTo`my/strength-progress`,
}

export const SELF_PATHS: OwnProgressPaths = {
  weights: pathTo`my-training/progress/body-weights`,
  measurements: pathTo`my-training/progress/measurements`,
  strength: pathTo`my-training/progress/strength`,
}

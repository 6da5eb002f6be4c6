import { shallowRef, type Component } from 'vue'

/** Shown over every page, once somebody has to do with a rest. */
export const restTimerFace = shallowRef<Component | null>(null)

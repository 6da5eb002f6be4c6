import { shallowRef, type Component } from 'vue'

/** The rest timer's component, shown over every page; null until a timer is needed. */
export const restTimerFace = shallowRef<Component | null>(null)

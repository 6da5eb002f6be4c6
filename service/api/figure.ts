import * as z from 'zod'

import { findLimitFault, type FigureLimits } from '@/domain/figureLimits'

/** A number within the limits that its form has. `name` tells it from the others of a request. */
export function figure(limits: FigureLimits, name?: string) {
  const tell = (fault: string): string => (name ? `${name}: ${fault.toLowerCase()}` : fault)
  return z.number(tell(name ? 'введите число' : limits.text)).superRefine((value, context) => {
    const fault = findLimitFault(limits, value)
    if (fault) context.addIssue({ code: 'custom', message: tell(fault) })
  })
}

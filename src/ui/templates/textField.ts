/** Selects the fields between which Enter moves in a template. */
export const TEXT_FIELD = ':is(input:not([type="checkbox"], [aria-hidden]), textarea)'

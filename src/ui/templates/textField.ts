/** Selects the fields between which Enter moves in a template. */
export const TEXT_FIELD = 'input:not([type="checkbox"], [aria-hidden])'

/** Where Enter leads from one line of a template to the next. */
export const TEXT_FIELD = 'input:not([type="checkbox"], [aria-hidden])'

/** The same person may come back as somebody else's client. */
export const accountOf = (ownerId: unknown): string => String(ownerId).split(':', 2).join(':')

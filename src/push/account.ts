/** The owner id without the trainer's part, since a person may become another trainer's client. */
export const accountOf = (ownerId: unknown): string => String(ownerId).split(':', 2).join(':')

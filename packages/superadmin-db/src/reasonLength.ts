/** How long the reason is that operators give for what they do; forms and server know the same. */
export const REASON_LENGTH = { min: 3, max: 1000 } as const;

/** The length of the reasons that operators give for their actions, as the forms and the server check it. */
export const REASON_LENGTH = { min: 3, max: 1000 } as const;

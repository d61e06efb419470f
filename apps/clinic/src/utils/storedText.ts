/** A typed text as it is stored: without blanks around it, and null where nothing is left. */
export const storedText = (text: string | null | undefined): string | null => text?.trim() || null;

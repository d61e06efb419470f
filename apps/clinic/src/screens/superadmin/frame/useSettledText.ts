import { useDebouncedValue } from '#/library/lists/paging/useDebouncedValue';

/** The server is asked for a term, not for each letter. */
const TYPING_SETTLES_MS = 300;

/** What was typed into a search, once its writer has paused. */
export const useSettledText = (typed: string): string => useDebouncedValue(typed, TYPING_SETTLES_MS);

import { useDebouncedValue } from '#/library/lists/paging/useDebouncedValue';

/** Long enough that the server is asked for whole terms, not for each letter. */
const TYPING_SETTLES_MS = 300;

/** The debounced text of a search. */
export const useSettledText = (typed: string): string => useDebouncedValue(typed, TYPING_SETTLES_MS);

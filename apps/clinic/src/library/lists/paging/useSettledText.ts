import { useDebouncedValue } from './useDebouncedValue';

const TYPING_SETTLES_MS = 150;

/** What is typed, once nobody types: each letter would start a search of its own. An emptied field counts at once. */
export const useSettledText = (text: string): string => {
  const settled = useDebouncedValue(text, TYPING_SETTLES_MS);
  return text ? settled : '';
};

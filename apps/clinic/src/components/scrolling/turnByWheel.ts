import type { ScrollView } from 'react-native';

/** Does nothing on phones, where rows are scrolled by touch. */
export const turnByWheel = (_row: ScrollView | null): (() => void) | undefined => undefined;

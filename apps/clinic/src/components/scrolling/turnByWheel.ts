import type { ScrollView } from 'react-native';

/** Fingers push a row sideways by themselves. */
export const turnByWheel = (_row: ScrollView | null): (() => void) | undefined => undefined;

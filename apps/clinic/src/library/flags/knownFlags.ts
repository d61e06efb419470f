import { persistedDevice$ } from '../storage/persisted';

/** What the flag service last answered: it holds without a network, and from the first screen on. */
export const knownFlags$ = persistedDevice$<Readonly<Record<string, unknown>>>('featureFlags', {});

/*
 * Follows the store's unsent messages, with an empty list while there is no store.
 */
import { useValue } from '@legendapp/state/react';
import type { UnsentMessage } from './localMessages';
import { useSupportDb } from './SupportDbContext';

/**
 * Shared, so that memos depending on the list hold between renders.
 */
const NONE: readonly UnsentMessage[] = [];

/** The unsent messages of all conversations. */
export const useUnsentMessages = (): readonly UnsentMessage[] => {
  const db = useSupportDb();
  return useValue(() => db?.unsent$.get() ?? NONE);
};

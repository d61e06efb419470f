import { useQuery } from '@tanstack/react-query';
import { useCallback, useEffect, useState } from 'react';
import type { SharedItems } from '#/device/sharedItems';
import { createLogger } from '#/library/logging/createLogger';
import type { SharedContact } from '../import/contactFiles/parseVCardString';
import { readSharedContact } from './readSharedContact';

const logger = createLogger('ShareIntent');

type ShareIntent =
  | { type: 'none' }
  | { type: 'contact'; contact: SharedContact }
  /** Something was shared, but no contact that anybody could read. */
  | { type: 'unreadable' };

const NONE: ShareIntent = { type: 'none' };

const readShareIntent = async (shared: SharedItems): Promise<ShareIntent> => {
  try {
    const contact = await readSharedContact(await shared.read());
    if (contact) return { type: 'contact', contact };
  } catch (error) {
    logger.error('What was shared could not be read', error);
  }
  return { type: 'unreadable' };
};

/** What another application has shared, until it is imported or dismissed. */
export const useShareIntentHandler = (shared: SharedItems) => {
  const [key, setKey] = useState(shared.readKey);
  const readAgain = useCallback(() => setKey(shared.readKey()), [shared]);
  useEffect(() => shared.subscribe(readAgain), [shared, readAgain]);

  const { data: shareIntent = NONE } = useQuery({
    queryKey: ['shareIntent', key],
    queryFn: () => (key === '' ? NONE : readShareIntent(shared)),
    staleTime: Number.POSITIVE_INFINITY,
    // Not cached: a contact that is changed and shared again may have the same key.
    gcTime: 0,
    networkMode: 'always',
  });
  const resetShareIntent = useCallback(() => {
    shared.clear();
    readAgain();
  }, [shared, readAgain]);
  return { shareIntent, resetShareIntent };
};

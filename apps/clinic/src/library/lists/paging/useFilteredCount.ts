import { useEffect, useState } from 'react';
import { createLogger } from '#/library/logging/createLogger';
import type { SearchTableMeta } from './loadSearchTablePage';

/** The database runs one query at a time: the search for the next letter must not wait for a count. */
const COUNT_AFTER_MS = 250;

const logger = createLogger('lists');

/** How many rows a list has; unknown while those of another key are still to be counted. */
export const useFilteredCount = (key: string, count: SearchTableMeta['filteredCount']) => {
  const [counted, setCounted] = useState<{ key: string; count: number }>();
  useEffect(() => {
    if (typeof count !== 'function') return;
    let isOutdated = false;
    const timer = setTimeout(async () => {
      try {
        const known = await count();
        if (!isOutdated) setCounted({ key, count: known });
      } catch (error) {
        // Signing out closes the database under a list that is being counted.
        if (!isOutdated) logger.error('A list was not counted', error);
      }
    }, COUNT_AFTER_MS);
    return () => {
      isOutdated = true;
      clearTimeout(timer);
    };
  }, [key, count]);
  if (typeof count !== 'function') return count;
  return counted?.key === key ? counted.count : undefined;
};

import { useEffect, useState } from 'react';
import type { SearchTableMeta } from './loadSearchTablePage';

/** How many rows a list has; unknown while those of another key are still being counted. */
export const useFilteredCount = (key: string, count: SearchTableMeta['filteredCount']) => {
  const [counted, setCounted] = useState<{ key: string; count: number | undefined }>();
  useEffect(() => {
    let isOutdated = false;
    void Promise.resolve(count).then((known) => {
      if (!isOutdated) setCounted({ key, count: known });
    });
    return () => {
      isOutdated = true;
    };
  }, [key, count]);
  if (typeof count !== 'object') return count;
  return counted?.key === key ? counted.count : undefined;
};

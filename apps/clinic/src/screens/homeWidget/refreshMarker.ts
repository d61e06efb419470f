import { createLogger } from '#/library/logging/createLogger';
import { deviceStorage } from '#/library/storage/persisted';

const KEY = 'widget:lastRefresh';

/** How far the last refresh came; what it didn't reach is missing. */
export type WidgetRefreshMarker = {
  triggeredAt: string;
  origin: 'manual' | 'background';
  waitedMsForSystem?: number;
  queriedAt?: string;
  count?: number;
  renderedAt?: string;
  ok?: boolean;
  error?: string;
};

const logger = createLogger('Background Task/Widget');

export const readWidgetRefreshMarker = (): WidgetRefreshMarker | null => {
  try {
    return JSON.parse(deviceStorage.getString(KEY) || 'null');
  } catch (error) {
    logger.warn('Failed to parse widget refresh marker:', error);
    return null;
  }
};

/** Begins the record of a refresh; what is called with goes on record at once. */
export const recordRefresh = (begun: WidgetRefreshMarker) => {
  const marker = { ...begun };
  const write = (reached: Partial<WidgetRefreshMarker> = {}) => {
    Object.assign(marker, reached);
    try {
      deviceStorage.set(KEY, JSON.stringify(marker));
    } catch (error) {
      logger.warn('Failed to persist widget refresh marker:', error);
    }
  };
  write();
  return write;
};

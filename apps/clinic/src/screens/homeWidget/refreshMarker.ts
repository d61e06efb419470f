import { createLogger } from '#/library/logging/createLogger';
import { deviceStorage } from '#/library/storage/persisted';

const KEY = 'widget:lastRefresh';

/** The progress of the last refresh. Steps that it didn't reach are missing. */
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

/** Starts the record of a refresh. Returns a function that adds to it, and persists it at once. */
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

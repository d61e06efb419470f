/*
 * Keeps startup marks on the browser's performance timeline, without reporting a finished drawing.
 */
import type { Mark, StartupMetrics } from './StartupMetrics';

export type { Mark, StartupMetrics };

export const startupMetrics: StartupMetrics = {
  mark: (name) => void performance.mark(name),
  marks: () => performance.getEntriesByType('mark'),
};

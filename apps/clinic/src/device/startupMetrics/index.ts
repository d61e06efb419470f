/*
 * Keeps startup marks on the performance timeline, and passes on the report of a finished drawing
 * where the native module exists.
 */
import { requireOptionalNativeModule } from 'expo';
import type { Mark, StartupMetrics } from './StartupMetrics';

export type { Mark, StartupMetrics };

type NativeModule = { reportFullyDrawn(): Promise<boolean> };

/**
 * Null in builds without the module.
 */
const native = requireOptionalNativeModule<NativeModule>('StartupMetrics');

export const startupMetrics: StartupMetrics = {
  mark: (name) => void performance.mark(name),
  marks: () => performance.getEntriesByType('mark'),
  reportFullyDrawn: native ? () => native.reportFullyDrawn() : undefined,
};

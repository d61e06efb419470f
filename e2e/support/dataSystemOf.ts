import type { CommonPowerSyncDatabase } from '@powersync/common';
import type { JSHandle, Page } from 'playwright-core';
import type { DatabaseUsage } from '../../apps/clinic/src/library/data/databaseUsage.ts';
import type { DocumentsEngine } from '../../apps/clinic/src/library/files/createDocumentsEngine.ts';

/** What the journeys use of the application's PowerSyncSystem. */
export type DataSystem = {
  type: 'powersync';
  powersync: CommonPowerSyncDatabase;
  currentStatus: {
    connected: boolean;
    pendingUploadCount: number;
    isFirstSyncCompleted: boolean;
    /** Whether each stage of the first download is over; the last one brings the documents' pictures. */
    prioritySyncCompletion: Record<1 | 2 | 4, boolean>;
  };
  ensureDocuments(): Promise<DocumentsEngine>;
  getDatabaseUsage(): Promise<DatabaseUsage>;
  searchTableHighlight(table: string, term: string): Promise<unknown[]>;
};

type Fiber = { memoizedProps?: { value?: unknown }; child?: Fiber; sibling?: Fiber };

/**
 * The data system of the user who is signed in on a page, to read and write the very database that the screens use.
 * The build exports it nowhere, so it is read from the React context in which the screens get it.
 *
 *     const system = await dataSystemOf(page);
 *     await system.evaluate(({ powersync }) => powersync.getAll('select * from chairs'));
 */
export const dataSystemOf = (page: Page): Promise<JSHandle<DataSystem>> =>
  page.waitForFunction(() => {
    const root = document.getElementById('root') as unknown as Record<string, Fiber | undefined>;
    const container = Object.keys(root).find((name) => name.startsWith('__reactContainer$'));
    const waiting = [container && root[container]];
    while (waiting.length > 0) {
      const fiber = waiting.pop();
      if (!fiber) continue;
      const value = fiber.memoizedProps?.value as DataSystem | undefined;
      if (value?.type === 'powersync' && value.powersync) return value;
      waiting.push(fiber.sibling, fiber.child);
    }
    return undefined;
  }) as Promise<JSHandle<DataSystem>>;

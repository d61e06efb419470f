import type { CommonPowerSyncDatabase, PowerSyncBackendConnector } from '@powersync/common';
import { createLogger } from '#/library/logging/createLogger';
import { withDeadline } from '#/library/session/deadlines';
import { persistedUser$ } from '#/library/storage/persisted';

/** The limit of the last upload, for which the user waits before signing out. */
const LAST_UPLOAD_MS = 3000;
const LONGEST_WRITE_MS = 30_000;

const logger = createLogger('PowerSync');

/**
 * The local changes that the server does not have yet. The engine notes each one in its table `ps_crud` and deletes it
 * once it is uploaded; their number is also persisted, so that it is known when the database can't be opened.
 */
export class PendingUploads {
  readonly count$;
  #protecting: Promise<void> | undefined;
  #begun = 0;
  #answered = 0;

  constructor(userId: string) {
    this.count$ = persistedUser$(userId, 'pendingUploadCount', 0);
  }

  /** Keeps `count$` up to date until the returned function is called. */
  async follow(powersync: CommonPowerSyncDatabase) {
    await this.#count(powersync);
    return powersync.onChange({ onChange: () => void this.#count(powersync) }, { tables: ['ps_crud'], throttleMs: 30 });
  }

  /** Uploads what can be uploaded quickly. Returns how many changes are left. */
  async sendNow(powersync: CommonPowerSyncDatabase, connector: PowerSyncBackendConnector): Promise<number> {
    // A write that is still running, such as an import of thousands of patients, counts too: wait for the write lock.
    const stored = powersync.writeLock(async () => {});
    await withDeadline(stored, LONGEST_WRITE_MS, 'The last write').catch(() => {});
    await this.#count(powersync);
    if (this.count$.peek() > 0) {
      try {
        await withDeadline(connector.uploadData(powersync), LAST_UPLOAD_MS, 'The last upload');
      } catch (error) {
        logger.warn('Local changes stay on this device for now', error);
      }
      await this.#count(powersync);
    }
    return this.count$.peek();
  }

  async #count(powersync: CommonPowerSyncDatabase) {
    this.#begun += 1;
    const number = this.#begun;
    try {
      // The engine's own count takes the write lock.
      const { count } = await powersync.get<{ count: number }>('SELECT count(*) AS count FROM ps_crud');
      // An older count may answer after a newer one, and lack the last save.
      if (number < this.#answered) return;
      this.#answered = number;
      this.count$.set(count);
      if (count > 0) this.#protect();
    } catch (error) {
      logger.warn('The upload queue cannot be counted', error);
    }
  }

  #protect() {
    this.#protecting ??= import('../protectChanges')
      .then(({ protectChanges }) => protectChanges())
      .catch((error) => logger.warn('The browser may clear the database away', error));
  }
}

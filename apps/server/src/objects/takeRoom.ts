import { DAY_MS } from '@quorvelane/domain/durations';
import { ApiError } from '../procedures/ApiError.ts';
import type { Services } from '../services.ts';
import { perStore } from '../store/perStore.ts';
import { type FileOwner, fileKey } from './fileKey.ts';
import { storedObjectsOf } from './storedObjects.ts';

/** More than a device sends before the rows of its files arrive, which are small and go first. */
const ROOM_BYTES = 2 * 1024 ** 3;
/** A smaller file counts as much as this. */
const LEAST_BYTES = 64 * 1024;

type SentFile = { key: string; begun_at: string };

const sentFilesOf = perStore(({ sqlite }) => {
  const add = sqlite.prepare('insert or replace into sent_files values (?, ?, ?, ?)');
  const sum = sqlite
    .prepare<[string], number>('select coalesce(sum(size_bytes), 0) from sent_files where user_id = ?')
    .pluck();
  const select = sqlite.prepare<[string], SentFile>('select key, begun_at from sent_files where user_id = ?');
  const remove = sqlite.prepare('delete from sent_files where key = ?');
  return {
    add: (key: string, userId: string, bytes: number): void =>
      void add.run(key, userId, bytes, new Date().toISOString()),
    sizeOf: (userId: string): number => sum.get(userId) ?? 0,
    of: (userId: string): SentFile[] => select.all(userId),
    remove: (key: string): void => void remove.run(key),
  };
});

/**
 * Counts a file that somebody is about to send. Each user has a quota for files that have no `files` row yet. When it
 * is used up, they can send more once the rows are here, and devices try again.
 */
export const takeRoom = (
  { store, objects }: Pick<Services, 'store' | 'objects'>,
  userId: string,
  file: FileOwner & { id: string },
  sizeBytes: number,
): void => {
  const sent = sentFilesOf(store);
  const stored = storedObjectsOf(store);
  const counted = Math.max(sizeBytes, LEAST_BYTES);
  const yesterday = new Date(Date.now() - DAY_MS).toISOString();
  const isGone = ({ key, begun_at }: SentFile) =>
    begun_at < yesterday && !stored.find(key) && stored.findUploadsOf(key).length === 0;
  store.transaction(() => {
    // Rows are looked up only when the quota seems used up: most files have long got theirs.
    if (sent.sizeOf(userId) + counted <= ROOM_BYTES) return;
    for (const other of sent.of(userId)) if (objects.hasRecord(other.key) || isGone(other)) sent.remove(other.key);
  });
  store.transaction(() => {
    sent.add(fileKey(file), userId, counted);
    if (sent.sizeOf(userId) > ROOM_BYTES) throw new ApiError('SERVICE_UNAVAILABLE');
  });
};

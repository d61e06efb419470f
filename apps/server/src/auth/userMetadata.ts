import { z } from 'zod';
import { perStore } from '../store/perStore.ts';
import { AuthError } from './AuthError.ts';

/** Every access token has it: whatever is large here is sent with each request. The terms' date takes 50. */
const MAX_BYTES = 500;

/** What the application notes about a user beside the account itself. Null takes a note away. */
export const metadataInput = z
  .record(z.string(), z.union([z.string(), z.number(), z.boolean(), z.null()]))
  .refine((notes) => Buffer.byteLength(JSON.stringify(notes)) <= MAX_BYTES, 'Too much data');

export type UserMetadata = z.infer<typeof metadataInput>;

export const userMetadataOf = perStore(({ sqlite, transaction }) => {
  const select = sqlite.prepare<[string], { notes: string }>('select notes from user_metadata where account_id = ?');
  const write = sqlite.prepare('insert or replace into user_metadata values (?, ?)');
  const read = (accountId: string): UserMetadata => JSON.parse(select.get(accountId)?.notes ?? '{}');

  return {
    read,
    merge: (accountId: string, notes: UserMetadata) =>
      transaction(() => {
        const kept = Object.entries({ ...read(accountId), ...notes }).filter(([, value]) => value !== null);
        const all = metadataInput.safeParse(Object.fromEntries(kept));
        if (!all.success) throw new AuthError(400, 'validation_failed', 'Too much data');
        write.run(accountId, JSON.stringify(all.data));
      }),
  };
});

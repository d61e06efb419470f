import { z } from 'zod';
import { perStore } from '../store/perStore.ts';

const MAX_CHARACTERS = 4000;

/** What the application notes about a user beside the account itself. Null takes a note away. */
export const metadataInput = z
  .record(z.string(), z.union([z.string(), z.number(), z.boolean(), z.null()]))
  .refine((notes) => JSON.stringify(notes).length <= MAX_CHARACTERS, 'Too much data');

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
        write.run(accountId, JSON.stringify(metadataInput.parse(Object.fromEntries(kept))));
      }),
  };
});

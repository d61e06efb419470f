import { createId } from '#/utils/createId';
import { memoize } from '#/utils/memoize';
import { KVStorage } from '../storage/KVStorage';

const KEY = 'session_id';
const FORMER_KEY = 'attachment_session_id';

/**
 * The id of this installation in the `files` rows of the uploads that it began: only it has their bytes. Each user has
 * one, also while their session has expired. Simultaneous calls get the same id.
 */
export const getOrCreateSessionId = memoize(async (userId: string): Promise<string> => {
  const storage = new KVStorage(`${userId}.attachments.uploader`);
  const known = await storage.getItem(KEY);
  if (known) return known;
  const former = await storage.getItem(FORMER_KEY);
  const id = former ?? createId();
  await storage.setItem(KEY, id);
  if (former) await storage.removeItem(FORMER_KEY);
  return id;
});

/*
 * Checks that simultaneous calls share an id, that users don't, and that a former id moves to the
 * new key.
 */
import { expect, it } from 'vitest';
import { KVStorage } from '../storage/KVStorage';
import { getOrCreateSessionId } from './getOrCreateSessionId';

it('makes one id for each user, and keeps it', async () => {
  const [id, meanwhile] = await Promise.all([getOrCreateSessionId('rana'), getOrCreateSessionId('rana')]);
  expect(meanwhile).toBe(id);
  expect(await new KVStorage('rana.attachments.uploader').getItem('session_id')).toBe(id);
  expect(await getOrCreateSessionId('sami')).not.toBe(id);
});

it('takes over the id that an older version has stored', async () => {
  // Another user than above, since the memoized function would answer a known one without looking
  // into the storage.
  const storage = new KVStorage('huda.attachments.uploader');
  await storage.setItem('attachment_session_id', 'former');
  expect(await getOrCreateSessionId('huda')).toBe('former');
  expect(await storage.getItem('attachment_session_id')).toBeNull();
  expect(await storage.getItem('session_id')).toBe('former');
});

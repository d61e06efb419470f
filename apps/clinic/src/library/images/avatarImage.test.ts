/*
 * Checks that the picked photo is uploaded, with its own MIME type, both when the resizer answers
 * null and when it rejects.
 */
import { expect, it } from 'vitest';
import { prepareAvatarUpload } from './avatarImage';

const photo = { uri: 'photo.heic', mimeType: 'image/heic' };
const small = { uri: 'small.webp', mimeType: 'image/webp' };

it.each([
  ['sends the small copy', async () => small, small],
  ['sends the photo where there is none', async () => null, photo],
  ['sends the photo where making one fails', () => Promise.reject(new Error('Unreadable')), photo],
])('%s', async (_, resize, expected) => {
  expect(await prepareAvatarUpload(photo.uri, photo.mimeType, resize)).toEqual(expected);
});

import { Readable } from 'node:stream';
import { Hono } from 'hono';
import { answerBytes } from '../http/answerBytes.ts';
import { fileHeaders } from '../objects/fileHeaders.ts';
import type { Store } from '../store/store.ts';
import { type AttachedFile, conversationsOf } from './conversations.ts';

export const HELPDESK_FILES_PATH = '/helpdesk/files';

export const fileAddress = ({ key }: AttachedFile) => `${HELPDESK_FILES_PATH}/${key}`;
export const thumbnailAddress = (file: AttachedFile) => `${fileAddress(file)}/thumbnail`;

/**
 * The files of answers. A picture in the chat is loaded without a token: its address is its own permission, and nobody
 * can guess it.
 */
export const makeHelpdeskFileRoutes = (store: Store) => {
  const conversations = conversationsOf(store);
  return new Hono().get('/:key/:size{thumbnail}?', (c) => {
    const key = c.req.param('key');
    const isSmall = c.req.param('size') !== undefined;
    const file = conversations.findFile(key);
    const content = isSmall ? file?.thumbnail : file?.content;
    if (!file || !content) return c.notFound();
    const headers = fileHeaders(isSmall ? 'image/webp' : file.content_type);
    if (headers['content-disposition']) {
      headers['content-disposition'] += `; filename*=UTF-8''${encodeURIComponent(file.name)}`;
    }
    return answerBytes(c, {
      size: content.length,
      etag: isSmall ? `${key.slice(0, 8)}-small` : key.slice(0, 8),
      // Answers may hold a patient's picture: the browser's cache outlasts signing out.
      headers: { ...headers, 'cache-control': 'no-store' },
      open: ({ start, end }) => Readable.from([content.subarray(start, end + 1)]),
    });
  });
};

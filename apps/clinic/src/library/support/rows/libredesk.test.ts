/*
 * Checks how the helpdesk's messages and conversations become the chat's rows. Most cases change
 * one field of a valid row, which shows whether damage leads to a default or to a refusal of the
 * whole row.
 */
import { expect, it } from 'vitest';
import {
  isFromTeam,
  libredeskConversationSchema,
  libredeskMessageSchema,
  libredeskWireMessageSchema,
} from './libredesk';
import { messagePreview } from './supportRows';

const message = { uuid: 'm', conversation_uuid: 'c', created_at: '2026-12-01T10:00:00Z', content: 'نص' };
/**
 * Gives undefined when the schema refuses the message, since a failed `safeParse` has no data.
 */
const read = (changes: object) => libredeskMessageSchema.safeParse({ ...message, ...changes }).data;

// The name of a customer is dropped, and a damaged name counts as missing. An unknown type counts
// as support; `constructor` shows that names inherited by plain objects aren't found.
it.each([
  [{ author: { type: 'visitor', first_name: 'رنا' } }, 'customer', null, false],
  [{ author: { type: 'agent', first_name: '', last_name: 'حداد' } }, 'support', 'حداد', true],
  [{ author: { type: 'agent', first_name: 5 } }, 'support', null, true],
  [{ author: { type: 'ai_assistant', first_name: 'مساعد', last_name: 'ذكي' } }, 'AI', 'مساعد ذكي', true],
  [{ author: { type: 'constructor' } }, 'support', null, true],
  [{}, 'support', null, true],
])('knows who wrote a message with %o', (changes, type, name, isTeam) => {
  expect(read(changes)).toMatchObject({ id: 'm', ticket_id: 'c', author_type: type, author_name: name });
  expect(isFromTeam(libredeskWireMessageSchema.parse({ ...message, ...changes }))).toBe(isTeam);
});

// HTML without any text yields empty markdown, so the plain text takes its place. Without the
// content type `html`, tags are kept as text.
it.each([
  [{ content_type: 'html', content: '<p></p>', text_content: 'بديل' }, 'بديل'],
  [{ content: '<b>نص</b>' }, '<b>نص</b>'],
  [{ content: '', text_content: 'بديل' }, 'بديل'],
  [{ content: null }, ''],
])('takes the text of %o', (changes, content) => {
  expect(read(changes)?.content).toBe(content);
});

it('takes files from the helpdesk alone, whatever host is named, and drops those without an address', () => {
  const attachments = [
    { url: 'https://evil.test/uploads/a.png?s=1#x', name: 'a.png', content_type: 'image/png', size: 5 },
    { url: 'uploads/b.pdf', thumbnail_url: '/t/b.png' },
    { url: '' },
  ];
  // Host and fragment are gone while the query stays, and a relative address gains its leading
  // slash. The third file has no address and is left out.
  expect(read({ attachments })?.attachments).toEqual([
    { name: 'a.png', content_type: 'image/png', size: 5, path: '/uploads/a.png?s=1', thumbnail_path: null },
    { name: '', content_type: 'application/octet-stream', size: 0, path: '/uploads/b.pdf', thumbnail_path: '/t/b.png' },
  ]);
  // An entry that is no object spoils the whole list, unlike a damaged field within an entry.
  expect(read({ attachments: [...attachments, 'x'] })?.attachments).toEqual([]);
});

it.each([{ uuid: '' }, { conversation_uuid: undefined }, { created_at: null }, { content: 5 }])(
  'refuses %o',
  (damage) => {
    // A wrong type in `content` refuses the message too, although null is allowed there.
    expect(read(damage)).toBeUndefined();
  },
);

// Only the exact word `Image` is translated, not a text that begins with it. A damaged last
// message is dropped, but a count of the wrong type refuses the conversation.
it.each([
  [{ status: 'Closed' }, { status: 'resolved' }],
  [{ status: 'pending' }, { status: 'open' }],
  [{ last_message: { content: 'Image', created_at: 'now' } }, { last_message: 'صورة', last_message_at: 'now' }],
  [{ last_message: { content: 'Image of it' } }, { last_message: 'Image of it', last_message_at: null }],
  [
    { last_message: 'damaged', unread_message_count: 3 },
    { last_message: null, unread_count: 3 },
  ],
  [{ unread_message_count: '3' }, undefined],
  [{ uuid: undefined }, undefined],
])('reads the conversation %o', (changes, expected) => {
  const { data } = libredeskConversationSchema.safeParse({ uuid: 'c', created_at: 'then', ...changes });
  if (expected) expect(data).toMatchObject(expected);
  else expect(data).toBeUndefined();
});

it('tells in a word what a message without text holds', () => {
  // The empty text makes the preview fall back to the first file, and a PDF is neither image,
  // video nor audio.
  const row = read({ content: '', attachments: [{ url: '/a', content_type: 'application/pdf' }] });
  expect(row && messagePreview(row)).toBe('ملف');
});

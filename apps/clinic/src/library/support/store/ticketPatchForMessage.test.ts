/*
 * Checks how a message changes its ticket's preview and unread count, depending on its time and
 * author. Each case starts with 2 unread answers.
 */
import { expect, it } from 'vitest';
import { ticketPatchForMessage } from './ticketPatchForMessage';

const LAST = '2026-05-01T10:00:00Z';
const EARLIER = '2026-05-01T09:59:59Z';
/**
 * With its offset this is 10:00:01 UTC, one second after `LAST`.
 */
const LATER = '2026-05-01T12:00:01+02:00';

// The time `soon` parses to `NaN`, which is neither newer nor older: the preview stays, but the
// answer counts as unread, from 2 to 3.
it.each([
  ['a later answer', LAST, LATER, true, 'new', 3],
  ['a later question', LAST, LATER, false, 'new', 2],
  ['the last answer once more', LAST, LAST, true, 'new', 2],
  ['an older answer', LAST, EARLIER, true, undefined, 2],
  ['the first answer', null, EARLIER, true, 'new', 3],
  ['an answer without a readable time', LAST, 'soon', true, undefined, 3],
] as const)('takes over %s', (_, last_message_at, created_at, fromTeam, last_message, unread_count) => {
  const ticket = {
    id: 'a',
    status: 'open',
    last_message: 'old',
    last_message_at,
    created_at: LAST,
    unread_count: 2,
  } as const;
  expect(ticketPatchForMessage(ticket, { content: 'new', created_at, fromTeam })).toEqual({
    id: 'a',
    unread_count,
    ...(last_message && { last_message, last_message_at: created_at }),
  });
});

/*
 * Checks when an invitation counts as expired or deletable, and how pending and closed ones are
 * merged into one list. Every call gets a fixed time, so the results don't depend on the clock.
 */
import { expect, it } from 'vitest';
import { isDeletableInvite, isExpiredInvite, orderInvites } from './inviteRow';

const NOW = Date.parse('2026-05-10T12:00:00Z');

// The first two cases lie one second on either side of `NOW`. No expiry time means that the
// invitation doesn't expire, whereas an unreadable one such as `soon` counts as instant 0 and has
// therefore long passed.
it.each([
  ['pending', '2026-05-10T11:59:59Z', true],
  ['pending', '2026-05-10T12:00:01Z', false],
  ['pending', null, false],
  ['pending', 'soon', true],
  ['accepted', '2026-05-01T00:00:00Z', false],
  ['rejected', '2026-05-01T00:00:00Z', false],
])(
  'knows whether an invitation has expired, and whether it can be deleted: %s until %s',
  (status, expires_at, isExpired) => {
    expect(isExpiredInvite({ status, expires_at }, NOW)).toBe(isExpired);
    expect(isDeletableInvite({ status })).toBe(status !== 'accepted');
  },
);

it('lists what can still be answered first, then what has expired, then what is closed, the newest first', () => {
  // `more` is spread last so that it can override the defaults, which describe an open invitation.
  const invite = (id: string, created_at: string | null, more = {}) => ({
    id,
    created_at,
    status: 'pending',
    expires_at: '2026-06-01T00:00:00Z',
    status_updated_at: null,
    ...more,
  });
  const expired = { expires_at: '2026-05-09T00:00:00Z' };
  const closed = { status: 'rejected' };
  // `old` was made at midnight in +03:00, which is 21:00 UTC on 30 April and so three hours before
  // `new`. Null and `yesterday` both count as instant 0, and the stable sort keeps them in the
  // order given.
  const ordered = orderInvites(
    [
      invite('expired, old', '2026-04-01T00:00:00Z', expired),
      invite('undated', null),
      invite('undated, too', 'yesterday'),
      invite('old', '2026-05-01T00:00:00+03:00'),
      invite('expired, new', '2026-04-09T00:00:00Z', expired),
      invite('new', '2026-05-01T00:00:00Z'),
    ],
    [
      invite('made long ago, closed early', '2026-01-01T00:00:00Z', { ...closed, status_updated_at: '' }),
      invite('closed late', '2025-01-01T00:00:00Z', { ...closed, status_updated_at: '2026-05-02T00:00:00Z' }),
    ],
    NOW,
  );
  expect(ordered.map(({ id }) => id)).toEqual([
    'new',
    'old',
    'undated',
    'undated, too',
    'expired, new',
    'expired, old',
    'closed late',
    'made long ago, closed early',
  ]);
});

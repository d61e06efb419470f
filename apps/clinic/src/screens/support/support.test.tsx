/*
 * Renders the inbox and the thread screen with their data hooks mocked, and checks what users see,
 * send, keep and hear. The mocked hooks return whatever `store` holds at the time of a render, so
 * a test fills it first and then shows or rerenders a screen. Feature flag, offline mode and
 * drafts are not mocked here. They outlive a test, which is why the flags are reset after it and
 * leftover drafts are emptied.
 */
import { MAX_TEXT_LENGTH } from '@quorvelane/domain/tables';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { router } from 'expo-router';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { TOO_LONG_ERROR } from '#/components/forms/validators';
import { isSupportInboxEnabled$ } from '#/library/flags/featureFlags';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { isOfflineModeForced$ } from '#/library/session/offline';
import type { SupportMessage, SupportTicket } from '#/library/support/rows/supportRows';
import { SupportInboxScreen } from './SupportInboxScreen';
import { SupportThreadScreen } from './SupportThreadScreen';

// Runs before the imports, so that a module reading the address while it loads already finds it.
vi.hoisted(() => vi.stubEnv('EXPO_PUBLIC_SUPPORT_EMAIL', 'help@clinic.example'));
/**
 * Hoisted like the mocks that use it: an ordinary constant wouldn't exist yet if a factory ran
 * during the imports. Replacing a property doesn't render anything by itself.
 */
const store = vi.hoisted(() => ({ inbox: {}, thread: {}, unsent: new Map() }));
vi.mock('#/library/support/store/useSupportInbox', () => ({ useSupportInbox: () => store.inbox }));
vi.mock('#/library/support/store/useSupportThread', () => ({ useSupportThread: () => store.thread }));
vi.mock('#/library/support/store/useUnsentTickets', () => ({ useUnsentTickets: () => store.unsent }));
vi.mock('#/library/user/useReaderGender', () => ({ useReaderGender: () => null }));
vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));
vi.mock('#/components/lists/PageList', () => import('#test/pageList'));

const send = vi.fn(async () => {});
const retry = vi.fn(async () => {});
const discard = vi.fn();
const push = vi.spyOn(router, 'push');

beforeEach(() => {
  // Forgets the calls of the previous test; `send` and `retry` keep their implementations and go
  // on returning promises.
  vi.clearAllMocks();
  isSupportInboxEnabled$.set(true);
  store.inbox = { tickets: [], unreadCount: 0, isLoading: false, hasFailed: false };
  store.thread = {
    messages: [],
    status: null,
    isLoading: false,
    hasFailed: false,
    canSend: true,
    send,
    retry,
    discard,
  };
  store.unsent = new Map();
});
afterEach(() => {
  // Unmounts first, so that resetting the flags below doesn't rerender a mounted screen outside of
  // `act`.
  cleanup();
  isSupportInboxEnabled$.set(false);
  isOfflineModeForced$.set(false);
  vi.useRealTimers();
});

const show = (Screen: () => React.ReactNode) =>
  render(
    <LocaleProvider locale="ar-SY">
      <Screen />
    </LocaleProvider>,
  );

const ticket: SupportTicket = {
  id: 'a',
  status: 'open',
  last_message: 'وجدنا السبب',
  last_message_at: '2026-12-22T09:00:00Z',
  created_at: '2026-11-02T09:00:00Z',
  unread_count: 0,
};
const message: SupportMessage = {
  id: 'm',
  ticket_id: 'a',
  content: 'الطابعة لا تعمل',
  author_type: 'customer',
  created_at: '2026-12-22T09:00:00Z',
};

// An empty last message reads as an attachment, null as a new conversation dated by `created_at`.
// A snoozed ticket counts as open, and a date that can't be parsed is left out while the rest of
// the row stays.
it.each([
  [{ unread_count: 12 }, 'وجدنا السبب٢٢ كانون الأول ٢٠٢٦غير مقروءة: ١٢مفتوحة'],
  [{ status: 'snoozed', last_message: '' }, 'مرفق٢٢ كانون الأول ٢٠٢٦مفتوحة'],
  [{ status: 'resolved', last_message: null, last_message_at: null }, 'محادثة جديدة٢ تشرين الثاني ٢٠٢٦مغلقة'],
  [{ last_message_at: 'yesterday' }, 'وجدنا السببمفتوحة'],
] as const)('shows a conversation with its last message, date and status, and opens it (%#)', (change, text) => {
  // Without fake timers this replaces only the date, so `waitFor` still polls in real time. The
  // expected dates no longer depend on the day of the run.
  vi.setSystemTime(new Date(2027, 5, 1));
  store.inbox = { ...store.inbox, tickets: [{ ...ticket, ...change }] };
  show(SupportInboxScreen);
  const row = screen.getByRole('button', { name: /مفتوحة|مغلقة/ });
  expect(row.textContent).toBe(text);
  fireEvent.click(row);
  return vi.waitFor(() => expect(push).toHaveBeenCalledWith('/settings/support/a'));
});

it('marks conversations with an unsent message, and opens them', async () => {
  store.inbox = { ...store.inbox, tickets: [ticket] };
  // The empty key holds the message of a conversation that has no id yet. 'a' is also in the
  // inbox; 'b' is only here and still gets a row, which makes 3 marks.
  store.unsent = new Map([
    ['', { ...message, ticket_id: '' }],
    ['a', message],
    ['b', { ...message, ticket_id: 'b', content: 'وصلت الفاتورة' }],
  ]);
  show(SupportInboxScreen);
  expect(screen.getAllByText('لم يتم الإرسال')).toHaveLength(3);
  fireEvent.click(screen.getByRole('button', { name: /وصلت الفاتورة/ }));
  await vi.waitFor(() => expect(push).toHaveBeenCalledWith('/settings/support/b'));
  // Matches a single row, or `getByRole` would throw: the row of 'a' doesn't show its unsent text,
  // which is the same. The row without an id leads to `new`.
  fireEvent.click(screen.getByRole('button', { name: /الطابعة لا تعمل/ }));
  await vi.waitFor(() => expect(push).toHaveBeenCalledWith('/settings/support/new'));
});

it('names other ways to reach the support if conversations are off, fail, or load for long', () => {
  const ways = () => screen.queryByText('help@clinic.example');
  isSupportInboxEnabled$.set(false);
  show(SupportInboxScreen);
  expect(ways()).not.toBeNull();
  cleanup();

  isSupportInboxEnabled$.set(true);
  store.inbox = { ...store.inbox, hasFailed: true };
  show(SupportInboxScreen);
  expect(ways()).not.toBeNull();
  // Loading has still failed, but now the missing connection explains it, so the address gives way
  // to the offline notice.
  act(() => isOfflineModeForced$.set(true));
  expect(ways()).toBeNull();
  screen.getByText('لا اتصال بالإنترنت');
  cleanup();

  isOfflineModeForced$.set(false);
  vi.useFakeTimers();
  store.inbox = { ...store.inbox, hasFailed: false, isLoading: true };
  show(SupportInboxScreen);
  expect(ways()).toBeNull();
  // Ten seconds exceed the 6000 ms that `useIsLate` waits. `act` lets the state set by the timer
  // reach the screen.
  act(() => vi.advanceTimersByTime(10_000));
  expect(ways()).not.toBeNull();
});

it('sends the trimmed message, and empties the field', () => {
  show(SupportThreadScreen);
  const box = screen.getByRole<HTMLTextAreaElement>('textbox');
  const button = screen.getByRole('button', { name: 'إرسال' });
  fireEvent.change(box, { target: { value: ' \n ' } });
  fireEvent.click(button);
  expect(send).not.toHaveBeenCalled();
  fireEvent.change(box, { target: { value: ' الطابعة\nلا تعمل ' } });
  fireEvent.click(button);
  expect(send).toHaveBeenCalledExactlyOnceWith('الطابعة\nلا تعمل');
  expect(box.value).toBe('');
});

it('keeps a message that is too long for the helpdesk, and says so', () => {
  show(SupportThreadScreen);
  const box = screen.getByRole<HTMLTextAreaElement>('textbox');
  const tooLong = 'ا'.repeat(MAX_TEXT_LENGTH + 1);
  fireEvent.change(box, { target: { value: tooLong } });
  fireEvent.click(screen.getByRole('button', { name: 'إرسال' }));
  screen.getByText(TOO_LONG_ERROR);
  expect([send.mock.calls.length, box.value]).toEqual([0, tooLong]);
  // Empties the stored draft, which would otherwise fill the field of the next test that shows a
  // new thread.
  fireEvent.change(box, { target: { value: '' } });
});

it('takes no questions where nobody reads them, and keeps those that were written before', async () => {
  show(SupportThreadScreen);
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'مرحبًا' } });
  act(() => isSupportInboxEnabled$.set(false));
  // Being offline hides the address in the inbox test above; with conversations off it has to show
  // even so.
  act(() => isOfflineModeForced$.set(true));
  screen.getByText('help@clinic.example');
  expect(screen.queryByRole('textbox')).toBeNull();
  act(() => isSupportInboxEnabled$.set(true));
  expect(screen.getByRole<HTMLTextAreaElement>('textbox').value).toBe('مرحبًا');
  fireEvent.change(screen.getByRole('textbox'), { target: { value: '' } });
  cleanup();

  isSupportInboxEnabled$.set(false);
  const unsent = { ...message, ticket_id: '', local_state: 'failed' };
  store.thread = { ...store.thread, messages: [unsent] };
  store.unsent = new Map([['', unsent]]);
  show(SupportThreadScreen);
  screen.getByText('الطابعة لا تعمل');
  expect(screen.queryByRole('button', { name: 'إعادة المحاولة' })).toBeNull();
  cleanup();

  show(SupportInboxScreen);
  expect(screen.queryByRole('button', { name: 'محادثة جديدة' })).toBeNull();
  fireEvent.click(screen.getByRole('button', { name: /الطابعة لا تعمل/ }));
  await vi.waitFor(() => expect(push).toHaveBeenCalledWith('/settings/support/new'));
});

it('restores the draft of a message until it is sent', () => {
  const box = () => screen.getByRole<HTMLTextAreaElement>('textbox');
  show(SupportThreadScreen);
  fireEvent.change(box(), { target: { value: 'الطابعة في غرفة' } });
  // Unmounting drops the component's state, so the text below can only come from the stored draft.
  cleanup();
  show(SupportThreadScreen);
  expect(box().value).toBe('الطابعة في غرفة');
  fireEvent.click(screen.getByRole('button', { name: 'إرسال' }));
  cleanup();
  show(SupportThreadScreen);
  expect(box().value).toBe('');
});

it('lets a message that failed be sent again or deleted', () => {
  const failed = { ...message, id: 'local:1', content: '**كما كُتب**', local_state: 'failed' };
  store.thread = { ...store.thread, messages: [message, failed] };
  show(SupportThreadScreen);
  // The asterisks are expected on screen: this text is not rendered as markdown.
  screen.getByText('**كما كُتب**');
  fireEvent.click(screen.getByRole('button', { name: 'إعادة المحاولة' }));
  fireEvent.click(screen.getByRole('button', { name: 'حذف' }));
  expect([retry.mock.calls, discard.mock.calls]).toEqual([[['local:1']], [['local:1']]]);
});

it('shows a message while it is being sent, and announces new answers but no old ones', () => {
  const answer = { ...message, id: '1', author_type: 'AI', content: 'أهلًا' };
  // Rerendering keeps the screen mounted, so it can tell messages that arrive from those it
  // already had.
  const { rerender } = show(SupportThreadScreen);
  const change = (thread: object) => {
    store.thread = { ...store.thread, ...thread };
    rerender(
      <LocaleProvider locale="ar-SY">
        <SupportThreadScreen />
      </LocaleProvider>,
    );
  };
  const spoken = () => document.querySelector('[aria-live="polite"]')?.textContent;
  change({ isLoading: true, messages: [{ ...message, local_state: 'sending' }] });
  screen.getByText('جارٍ الإرسال...');
  // An answer that comes with the end of loading counts as old, and the live region stays empty.
  change({ isLoading: false, messages: [message, answer] });
  expect(spoken()).toBe('');
  const latest = { ...answer, id: '2', author_type: 'support', content: '**وجدنا** السبب' };
  change({ messages: [message, answer, latest] });
  expect(spoken()).toBe('فريق الدعم: وجدنا السبب');
});

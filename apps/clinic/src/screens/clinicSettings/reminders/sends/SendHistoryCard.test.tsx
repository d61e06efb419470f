/*
 * Renders the history card in a test clinic, with the server's answer replaced by a mock, and
 * reads what appears on the screen. Each test sets the answer before it shows the card, since the
 * card asks as soon as it is mounted. The tests cover the wording of each status, the total,
 * failures of the first load and of a refresh, and the return of the network.
 */
import { act, cleanup, screen, waitFor, within } from '@testing-library/react';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { ToastHost } from '#/components/ToastHost';
import { isOfflineModeForced$ } from '#/library/session/offline';
import { openTestClinic } from '#test/openTestClinic';
import { SendHistoryCard } from './SendHistoryCard';
import type { ReminderSend, ReminderSendsPage } from './useReminderSends';

vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));
/**
 * Hoisted because vi.mock calls are moved above the imports, where an ordinary constant would not
 * be initialised yet.
 */
const ask = vi.hoisted(() => vi.fn());
vi.mock('#/library/api/trpc', () => ({ trpc: { appointmentReminders: { opsView: { query: ask } } } }));

/**
 * Shared by all tests of the file, opened once and closed at the end; what a test changes must be
 * undone in the hooks below.
 */
let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeAll(async () => {
  clinic = await openTestClinic();
});
// Also drops answers queued with the "once" variants, which could otherwise leak into the next
// test.
beforeEach(() => {
  ask.mockReset();
});
// The forced offline mode is global state: left on, it would make the next test start offline.
afterEach(() => {
  cleanup();
  isOfflineModeForced$.set(false);
});
afterAll(() => clinic.close());

const send = (more: Partial<ReminderSend>): ReminderSend => ({
  id: '1',
  status: 'sent',
  deliveryStatus: null,
  kind: 'reminder',
  channel: 'whatsapp',
  createdAt: new Date(),
  patientName: 'هدى',
  ...more,
});
const pageOf = (...rows: ReminderSend[]): ReminderSendsPage => ({
  rows,
  nextPage: null,
  totalCount: rows.length,
  isSending: true,
});

it('shows the status of each message, and one that this version doesn’t know as the server sent it', async () => {
  const cases: [Partial<ReminderSend>, string][] = [
    [{}, 'أُرسلت الآن تذكير بموعد واتساب هدى — أُرسلت'],
    [{ deliveryStatus: 'delivered' }, 'تم التسليم الآن تذكير بموعد واتساب هدى — تم التسليم'],
    [{ deliveryStatus: 'failed', channel: 'sms' }, 'فشل التسليم الآن تذكير بموعد SMS هدى — فشل التسليم'],
    [{ status: 'queued' }, 'قيد الإرسال الآن تذكير بموعد واتساب هدى — قيد الإرسال'],
    [{ status: 'failed', kind: 'cancellation' }, 'فشلت الآن إلغاء موعد واتساب هدى — فشلت'],
    [{ status: 'skipped_no_consent', channel: null }, 'لا توجد موافقة الآن تذكير بموعد هدى — لا توجد موافقة'],
    [{ status: 'skipped_no_mobile', channel: null }, 'لا يوجد رقم محمول الآن تذكير بموعد هدى — لا يوجد رقم محمول'],
    [
      { status: 'skipped_org_disabled', kind: 'change_notification', channel: null },
      'التذكيرات معطّلة الآن تغيير موعد هدى — التذكيرات معطّلة',
    ],
    [{ status: 'skipped_closed', channel: null }, 'أُغلق وقت الموعد الآن تذكير بموعد هدى — أُغلق وقت الموعد'],
    [{ status: 'postponed', kind: 'recall', channel: 'fax' }, 'postponed الآن recall fax هدى — postponed'],
    // For members who may not see patients.
    [{ patientName: null }, 'أُرسلت الآن تذكير بموعد واتساب أُرسلت'],
  ];
  ask.mockResolvedValue(pageOf(...cases.map(([more], id) => send({ ...more, id: String(id) }))));
  await clinic.show(<SendHistoryCard />);
  await screen.findByTestId('reminder-send-0');
  // Joins the text nodes with spaces, in document order, because textContent would run
  // neighbouring labels together. The status comes twice: first as the hidden text beside the
  // icon, last in the line under the message.
  const wordsOf = (id: number) => {
    const texts: string[] = [];
    const walker = document.createTreeWalker(screen.getByTestId(`reminder-send-${id}`), NodeFilter.SHOW_TEXT);
    while (walker.nextNode()) texts.push(walker.currentNode.textContent?.trim() ?? '');
    return texts.join(' ');
  };
  expect(cases.map((_, id) => wordsOf(id))).toEqual(cases.map(([, words]) => words));
});

it('shows the number of messages, or that there are none', async () => {
  // One row with a total of 384 shows that the badge counts the whole history and not the rows
  // loaded so far.
  ask.mockResolvedValueOnce({ ...pageOf(send({})), totalCount: 384 }).mockResolvedValue(pageOf());
  const user = await clinic.show(<SendHistoryCard />);
  await screen.findByText('384');
  await user.click(screen.getByTestId('reminder-history-refresh'));
  await screen.findByText('لم تُرسل أي رسائل بعد');
  expect(screen.queryByText('0')).toBeNull();
});

it('offers to retry a failed load, and keeps the rows when only a refresh fails', async () => {
  // Rejects every call: the query retries once by itself, so a single rejection would never reach
  // the screen.
  ask.mockRejectedValue(new Error('broken'));
  const user = await clinic.show(
    <>
      <SendHistoryCard />
      <ToastHost />
    </>,
  );
  await screen.findByText('فشل تحميل سجلّ الإرسال');
  ask.mockResolvedValue(pageOf(send({})));
  await user.click(screen.getByText('إعادة المحاولة'));
  await screen.findByText('هدى');
  ask.mockRejectedValue(new Error('broken'));
  const refresh = screen.getByTestId('reminder-history-refresh');
  // The button is disabled while a fetch runs, and a click before that has ended would do nothing.
  await waitFor(() => expect(refresh).not.toHaveProperty('ariaDisabled', 'true'));
  await user.click(refresh);
  await screen.findByText(/تعذّر تحديث سجلّ الإرسال/);
  within(screen.getByTestId('reminder-send-history')).getByText('هدى');
});

it('says that it needs the network, and fills by itself when that is back', async () => {
  isOfflineModeForced$.set(true);
  // Replaced by the promise's own resolve function, so that the test decides when the server
  // answers. Until then no rows can appear, even if the query has already been sent.
  let answer = (_page: ReminderSendsPage) => {};
  ask.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  await clinic.show(<SendHistoryCard />);
  await screen.findByText('يجب الاتصال بالإنترنت لعرض سجلّ الإرسال');
  expect(screen.getByTestId('reminder-history-refresh')).toHaveProperty('ariaDisabled', 'true');
  await act(async () => {
    isOfflineModeForced$.set(false);
    answer(pageOf(send({})));
  });
  await screen.findByText('هدى');
});

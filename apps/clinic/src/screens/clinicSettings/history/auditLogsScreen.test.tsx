/*
 * Runs the history screen in a test clinic with only the server's timeline query and the list
 * component replaced. Each test sets what the server answers, opens the screen, and then checks
 * the drawn groups or the number of requests. `entry` makes rows, `answer` sets the reply, `show`
 * renders, and `itemOf` waits for the group of a row. The reply has to be set before the step that
 * triggers the request.
 */
import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import type { AuditLogRow, AuditTimelinePage } from '@quorvelane/domain/auditEntries';
import type { PermissionChecker, ResourceMap } from '@quorvelane/domain/permissions';
import { onlineManager } from '@tanstack/react-query';
import { act, screen, waitFor, within } from '@testing-library/react';
import { TRPCClientError } from '@trpc/client';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { PermissionCheckerContext, usePermissionChecker } from '#/library/permissions/permissionChecker';
import { isOfflineModeForced$ } from '#/library/session/offline';
import { openTestClinic } from '#test/openTestClinic';
import { AuditLogsScreen } from './AuditLogsScreen';

vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));
/**
 * Hoisted because `vi.mock` calls are moved above the imports, where an ordinary constant wouldn't
 * be initialised yet.
 */
const server = vi.hoisted(() => ({ timeline: vi.fn() }));
vi.mock('#/library/api/trpc', () => ({ trpc: { audit: { timeline: { query: server.timeline } } } }));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  server.timeline.mockReset();
  clinic = await openTestClinic();
});
// Both connection switches are shared by the whole module, so a test that goes offline would
// otherwise affect the next one.
afterEach(async () => {
  isOfflineModeForced$.set(false);
  onlineManager.setOnline(true);
  await clinic.close();
});

/**
 * Counts on through all tests, which keeps ids, names and batches distinct. The first test looks
 * for batch 1 literally, so it must be the first to call `entry`.
 */
let count = 0;
/**
 * Member and transaction are the same for all entries, but the batch differs, so each entry forms
 * its own group unless a test passes a common `batch_id`.
 */
const entry = (operation: string, given: Partial<AuditLogRow> = {}): AuditLogRow => {
  count += 1;
  return {
    id: `${count}`,
    table_name: 'labs',
    operation: operation as AuditLogRow['operation'],
    created_at: '2026-03-02T09:00:00.000Z',
    client_change_id: count,
    user_organization_association_id: 'rana',
    local_client_transaction_id: '1',
    batch_id: `${count}`,
    performed_by_user_name: 'رنا الحلبي',
    metadata: { v: 2, snapshot: { id: `lab ${count}`, name: `مخبر ${count}` }, actor: { gender: 'female' } },
    ...given,
  };
};
/**
 * The reply holds for all later requests until it is replaced. A null `nextCursor` makes it the
 * last page.
 */
const answer = (rows: AuditLogRow[], rest: Partial<AuditTimelinePage> = {}) =>
  server.timeline.mockResolvedValue({ rows, nextCursor: null, ...rest });
const show = () => clinic.show(<AuditLogsScreen />);
/**
 * The test id joins member, transaction and batch, so rows of one batch lead to the same element.
 */
const itemOf = async ({ batch_id }: AuditLogRow) =>
  within(await screen.findByTestId(`audit-group-rana::1::${batch_id}`));

it('draws a timeline of all writes, each with the colour of its kind of change', async () => {
  const diff = { name: { before: 'أ', after: 'ب' } };
  const rows = [
    entry('INSERT'),
    entry('UPDATE', { metadata: { v: 2, diff } }),
    entry('INSERT', { batch_id: 'both' }),
    entry('DELETE', { batch_id: 'both' }),
    entry('UPDATE', { metadata: { v: 2, diff: { archived_at: { before: '2026-03-01', after: null } } } }),
  ];
  answer(rows);
  await show();
  await itemOf(rows[0] as AuditLogRow);
  const dots = screen.getAllByTestId(/^audit-dot-/).map((dot) => dot.dataset.testid);
  // Five entries give four dots: the insert and the delete of batch `both` share one, and the
  // delete decides its colour. Clearing `archived_at` counts as restoring, although the operation
  // is an update.
  expect(dots).toEqual(['audit-dot-additive', 'audit-dot-edit', 'audit-dot-destructive', 'audit-dot-restorative']);
  // Four groups have three gaps between them, hence three rails on either side of the dots.
  expect(screen.getAllByTestId('audit-rail-above')).toHaveLength(3);
  expect(screen.getAllByTestId('audit-rail-below')).toHaveLength(3);
  expect(screen.getByText(/رنا الحلبي/, { selector: '[data-testid="audit-group-rana::1::1"] *' })).toBeTruthy();
});

it('colours a permission by whether it was taken away, not by whether its row was deleted', async () => {
  const right = (operation: string, effect: string) =>
    entry(operation, { table_name: 'permission_overrides', metadata: { v: 2, snapshot: { effect } } });
  answer([right('INSERT', 'deny'), right('DELETE', 'deny'), right('INSERT', 'allow'), right('DELETE', 'allow')]);
  await show();
  const dots = (await screen.findAllByTestId(/^audit-dot-/)).map((dot) => dot.dataset.testid);
  const [taken, given] = ['audit-dot-destructive', 'audit-dot-restorative'];
  // Adding a denial and deleting an allowance both take a right away; deleting a denial and adding
  // an allowance both give one.
  expect(dots).toEqual([taken, given, given, taken]);
});

it('says once who joined the clinic, above the rights that came with the invitation', async () => {
  const ofRana = (table_name: string, snapshot: object) =>
    entry('INSERT', {
      table_name,
      batch_id: 'joining',
      metadata: { v: 2, snapshot: { user_id: 'rana', ...snapshot }, related: { memberNames: { rana: 'رنا الحلبي' } } },
    });
  const rows = [
    ofRana('user_organization_associations', { joined_using_invite_id: 'invite' }),
    ofRana('permission_overrides', { on: 'labs', action: 'edit', effect: 'allow' }),
  ];
  answer(rows);
  await show();
  const item = await itemOf(rows[0] as AuditLogRow);
  // Both rows carry the same member, so the phrase would appear twice if the second row repeated
  // it.
  expect(item.getAllByText(/انضم/)).toHaveLength(1);
  expect(item.getByText(/أُعطي العضو/)).toBeTruthy();
});

it('expands an entry of the older format to the values before and after', async () => {
  // Ids, internal columns and values that were and stay empty are left out.
  const silent = { organization_id: 'clinic', storage_path: 'clinic/labs/1', notes: null };
  const metadata = { before: { name: 'النور' }, after: { name: 'الأمل', ...silent } };
  const older = entry('UPDATE', { metadata });
  const empty = entry('UPDATE', { metadata: null });
  answer([older, empty]);
  const user = await show();
  const item = await itemOf(older);
  expect(item.queryByText('من:')).toBeNull();
  await user.click(item.getByText('تعديل'));
  expect(item.getByText('من:').nextSibling?.textContent).toBe('النور');
  expect(item.getByText('إلى:').nextSibling?.textContent).toBe('الأمل');
  // Null metadata yields no changes, so the row must not offer to expand.
  expect((await itemOf(empty)).queryByRole('button')).toBeNull();
});

it('shows twenty changes of a large write, the others on request, and how many the server left out', async () => {
  const rows = Array.from({ length: 50 }, () => entry('INSERT', { batch_id: 'import' }));
  answer(rows, { passedOver: { import: 4000 } });
  const user = await show();
  const item = await itemOf(rows[0] as AuditLogRow);
  // Works because each entry has a name of its own; a repeated name would make `queryByText`
  // throw.
  const countShown = () => rows.filter(({ metadata }) => item.queryByText(nameIn(metadata))).length;
  expect(countShown()).toBe(20);
  // The 4000 changes that the server passed over are mentioned only after the loaded ones have
  // been expanded.
  expect(item.queryByText(/إضافةً إلى/)).toBeNull();
  // Of 50 loaded rows 20 are visible, which leaves 30. Either set of digits is accepted, since it
  // depends on the locale data of the runtime.
  await user.click(item.getByText(/عرض ٣٠|عرض 30/));
  await waitFor(() => expect(countShown()).toBe(50));
  expect(item.getByText(/إضافةً إلى 4[,٬]?000 تغيير آخر/)).toBeTruthy();
});
const nameIn = (metadata: AuditLogRow['metadata']) => (metadata as { snapshot: { name: string } }).snapshot.name;

it('loads once when it is opened, and again after this device has uploaded its changes', async () => {
  answer([entry('INSERT')]);
  await show();
  await screen.findByTestId(/^audit-group-/);
  // Compares the full list of calls, so a second request on opening, from focus for example, would
  // fail here.
  expect(server.timeline.mock.calls).toEqual([[{ organizationId: 'clinic', cursor: null, limit: 100 }]]);
  const report = (pendingUploadCount: number) =>
    act(async () => clinic.changeStatus({ pendingUploadCount } as Parameters<typeof clinic.changeStatus>[0]));
  // Zero without an earlier pending change must not reload, and neither must a count that is
  // falling but not yet zero.
  await report(0);
  expect(server.timeline).toHaveBeenCalledTimes(1);
  await report(2);
  await report(1);
  expect(server.timeline).toHaveBeenCalledTimes(1);
  const mine = entry('INSERT');
  // Replaced before the count reaches zero, since that report triggers the reload.
  answer([mine]);
  await report(0);
  await itemOf(mine);
  expect(server.timeline).toHaveBeenCalledTimes(2);
});

it('loads another page if one adds nothing to the list', async () => {
  const silent = { table_name: 'patient_appointment_status_events', metadata: { v: 2 as const } };
  const shown = entry('INSERT');
  // The cursors run from null through `second` to `third`. The first two pages hold only rows that
  // the list leaves out, so its length stays 0 and the screen goes on by itself until the third
  // request.
  server.timeline.mockImplementation(async ({ cursor }: { cursor: string | null }) => ({
    rows: cursor === 'third' ? [shown] : [entry('INSERT', silent)],
    nextCursor: cursor === null ? 'second' : cursor === 'second' ? 'third' : null,
  }));
  await show();
  await itemOf(shown);
  expect(server.timeline).toHaveBeenCalledTimes(3);
});

it('says that it needs the network, and loads by itself when there is one', async () => {
  answer([entry('INSERT')]);
  isOfflineModeForced$.set(true);
  // The app's offline mode and the query library's own online state are separate, so both are
  // switched.
  onlineManager.setOnline(false);
  await show();
  expect(await screen.findByText('غير متاح بدون اتصال')).toBeTruthy();
  expect(server.timeline).not.toHaveBeenCalled();
  // The query was disabled on opening and stays so; the request comes from the screen's own effect
  // once the server is reachable.
  await act(async () => {
    onlineManager.setOnline(true);
    isOfflineModeForced$.set(false);
  });
  await screen.findByTestId(/^audit-group-/);
  // Going offline again must not replace a list that is already loaded.
  await act(async () => isOfflineModeForced$.set(true));
  expect(screen.getByTestId(/^audit-group-/)).toBeTruthy();
});

it('explains a failure in Arabic, and offers to retry', async () => {
  const data = { code: 'FORBIDDEN', httpStatus: 403 };
  const refusal = new TRPCClientError('FORBIDDEN', { result: { error: { code: -32600, message: '', data } as never } });
  server.timeline.mockRejectedValue(refusal);
  // With the library's default delays of 1, 2 and 4 seconds the retries take 7 seconds, which the
  // 8 seconds below cover. `shouldAdvanceTime` lets the fake clock also move with real time, so
  // that code waiting on timers doesn't hang.
  vi.useFakeTimers({ shouldAdvanceTime: true });
  const user = await show();
  // The query retries three times by itself.
  await act(() => vi.advanceTimersByTimeAsync(8000));
  vi.useRealTimers();
  expect(await screen.findByText('فشل تحميل سِجِلّ التغييرات')).toBeTruthy();
  // An empty last page makes a successful retry end in the message for an empty history.
  answer([]);
  await user.click(screen.getByText('إعادة المحاولة'));
  expect(await screen.findByText('لا توجد سجلات')).toBeTruthy();
});

/**
 * Lives outside React, so that a test can change the permissions while the screen stays mounted.
 */
const rights$ = observable<ResourceMap>({});
/**
 * Replaces only `resolved`, the part that `useAuditLogs` puts into its query key.
 */
const Member = () => {
  const checker = { ...usePermissionChecker(), resolved: useValue(rights$) } as PermissionChecker;
  return (
    <PermissionCheckerContext value={checker}>
      <AuditLogsScreen />
    </PermissionCheckerContext>
  );
};

it('stops showing what was loaded with other permissions', async () => {
  const [priced, other] = [entry('INSERT'), entry('INSERT')];
  answer([priced, other]);
  await clinic.show(<Member />);
  await itemOf(priced);
  answer([other]);
  // New permissions mean a new key, and so a separate request. The page stored under the old key,
  // which still contains `priced`, must not remain visible.
  await act(async () => rights$.set({ patients: { view: true } }));
  await itemOf(other);
  expect(screen.getAllByTestId(/^audit-group-/)).toHaveLength(1);
});

it('refuses members without the permission to read it', async () => {
  clinic.refused.add('audit_logs.read');
  await show();
  expect(screen.getByText('الدخول غير مُصرّح لك')).toBeTruthy();
  // The refusal must take effect before the query does, so it isn't enough that the message
  // appears.
  expect(server.timeline).not.toHaveBeenCalled();
});

it('is not broken by entries with missing, foreign or broken values', async () => {
  // Typed as unknown values, so that shapes which `AuditLogRow` forbids can be passed.
  const odd: Partial<Record<keyof AuditLogRow, unknown>>[] = [
    { metadata: 'text' },
    { metadata: { v: 2, snapshot: null, diff: { name: null }, related: null } },
    { metadata: { before: null, after: 5 } },
    { table_name: 'unheard_of', created_at: 'never', client_change_id: 'x' },
    // React can't draw this.
    { performed_by_user_name: {} },
  ];
  // The empty object adds an intact row, which shows that broken neighbours don't take it down.
  const rows = [...odd, {}].map((given) => entry('UPDATE', given as Partial<AuditLogRow>));
  answer(rows);
  // React reports errors thrown while rendering through `console.error`, which would fill the test
  // output.
  const report = vi.spyOn(console, 'error').mockImplementation(() => {});
  await show();
  // Each row has its own batch, so each must still draw a group with some text in it.
  for (const row of rows) expect((await itemOf(row)).getAllByText(/./)).not.toHaveLength(0);
  report.mockRestore();
});

/*
 * Renders the alerts screen against an in-memory server and checks paging, deletion, recovery from
 * a failed read, publishing and permissions. The `server` object is the state shared between the
 * tests and the mocked tRPC client: reads filter, sort and cut its tables, uploads write back to
 * them, and `isAway` makes reads throw. `addAlerts` fills the tables and `show` renders the screen
 * within its providers, so rows meant for the first read have to be added before `show`. After
 * each test the tables, session, query cache and clock are put back, as they would otherwise leak
 * into the next one.
 */
import { DAY_MS } from '@quorvelane/domain/durations';
import { resolvePlatformPermissions } from '@quorvelane/domain/platformPermissions';
import type { SuperadminListInput, SuperadminMutationBatch } from '@quorvelane/superadmin-db/messages';
import { act, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { StepUpProvider } from '#/components/permissions/stepUp';
import { PlatformPermissionCheckerProvider } from '#/library/permissions/platformPermissionChecker';
import { session$ } from '#/library/session/state';
import { queryClient } from '#/library/signedIn/queryClient';
import { openTestClinic } from '#test/openTestClinic';
import { SuperadminDbProvider } from '../frame/SuperadminDbContext';
import { SuperadminAlertsScreen } from './SuperadminAlertsScreen';

type Row = { id: string } & Record<string, unknown>;
/**
 * Hoisted, because vitest moves the vi.mock calls above the imports, and their factories can only
 * use what exists by then.
 */
const server = vi.hoisted(() => ({
  tables: { system_alerts: [], alert_translations: [] } as Record<string, { id: string }[]>,
  isAway: false,
  upload: vi.fn(),
}));

vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));
vi.mock('#/library/api/trpc', () => {
  // An operator that is absent here matches no row: the optional call in the filter gives
  // undefined, which counts as false.
  const comparisons: Record<string, (one: never, other: never) => boolean> = {
    eq: (one, other) => one === other,
    gte: (one, other) => one >= other,
    lt: (one, other) => one < other,
    in: (one, others: never[]) => others.includes(one),
  };
  // Dates are compared as numbers and everything else as text. That is enough for ids and times,
  // but a numeric field would put 10 before 9.
  const compare = (one: Row, other: Row, field: string) => {
    const [a, b] = [one, other].map((row) => (row[field] instanceof Date ? Number(row[field]) : String(row[field])));
    return a === undefined || b === undefined || a === b ? 0 : a < b ? -1 : 1;
  };
  const list = (table: string) => ({
    query: async ({ where = [], orderBy = [], limit, offset = 0 }: SuperadminListInput) => {
      // Checked at each read, so that a test can bring the server back while the screen is already
      // open.
      if (server.isAway) throw new Error('away');
      const rows = (server.tables[table] as Row[])
        .filter((row) => where.every(({ field, op, value }) => comparisons[op]?.(row[field] as never, value as never)))
        .sort((one, other) => {
          // The first ordering field on which two rows differ decides alone. Alerts with equal
          // times are thus ordered by their ids, if the query names the id second.
          const differing = orderBy.find(({ field }) => compare(one, other, field) !== 0);
          return differing ? compare(one, other, differing.field) * (differing.direction === 'asc' ? 1 : -1) : 0;
        });
      // An offset of 25 with a limit of 25 gives the 26th to the 50th row. Without a limit,
      // everything after the offset is returned.
      return { data: rows.slice(offset, limit === undefined ? undefined : offset + limit) };
    },
  });
  const platform = {
    systemAlerts: { list: list('system_alerts') },
    alertTranslations: { list: list('alert_translations') },
    tx: { upload: { mutate: server.upload } },
  };
  return { trpc: { platform } };
});

/**
 * Makes a token of which only the payload between the two dots is filled in. The time of the
 * second factor is in seconds, hence the division by 1000 and the 60 per minute.
 */
const tokenShown = (minutesAgo: number) => {
  const amr = [{ method: 'mfa/phone', timestamp: Math.floor(Date.now() / 1000) - minutesAgo * 60 }];
  return `.${btoa(JSON.stringify({ aal: 'aal2', amr }))}.`;
};

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  // A factor used six minutes ago no longer suffices for publishing: the test of the wizard below
  // expects one request for a new one.
  session$.set({ access_token: tokenShown(6), user: { id: 'op' } } as never);
  // Applies a batch to the same tables that the reads use, so a later read shows what was
  // uploaded. The inserted rows are also returned by table; a table with deletions only gets an
  // empty list.
  server.upload.mockImplementation(async ({ mutations }: SuperadminMutationBatch) => {
    const results: Record<string, object[]> = {};
    for (const { table, operation, key, data } of mutations) {
      const rows = server.tables[table] ?? [];
      results[table] ??= [];
      // For an unknown key, findIndex gives -1, and splice would then remove the last row. The
      // shift turns -1 into 4294967295, which lies beyond the end, so nothing is removed.
      if (operation === 'delete') rows.splice(rows.findIndex(({ id }) => id === key) >>> 0, 1);
      else {
        rows.push(data as Row);
        results[table].push(data as Row);
      }
    }
    return { results };
  });
});
afterEach(async () => {
  await clinic.close();
  vi.useRealTimers();
  session$.set(undefined);
  queryClient.clear();
  server.tables = { system_alerts: [], alert_translations: [] };
  server.isAway = false;
  server.upload.mockReset();
});

/** All alerts have the same time, so that only their ids decide on their order. */
const addAlerts = (count: number) => {
  const times = { created_at: new Date(1_797_000_000_000), updated_at: new Date(1_797_000_000_000) };
  const ids = Array.from({ length: count }, () => crypto.randomUUID());
  for (const id of ids) {
    const kind = { level: 'info', audience: 'all', dismissibility: 'dismissable', expires_at: null };
    server.tables.system_alerts?.push({ id, ...kind, ...times } as Row);
    const text = { id: crypto.randomUUID(), alert_id: id, locale: 'en_US', message: `about ${id}` };
    server.tables.alert_translations?.push({ ...text, ...times } as Row);
  }
  // Descending by id, which is the order the screen shows when the times are equal. Tests can
  // therefore take positions in this array as positions in the list.
  return ids.sort().reverse();
};

type Grants = Parameters<typeof resolvePlatformPermissions>[0];
/**
 * Without arguments, the operator is an owner without overrides, and a request for a second factor
 * is declined.
 */
const show = (grants: Partial<Grants> = {}, requestStepUp = async () => false) => {
  const { resolved } = resolvePlatformPermissions({ roles: ['superadmin_owner'], overrides: [], ...grants });
  return clinic.show(
    <PlatformPermissionCheckerProvider userId="op" payload={{ resolved, roles: [] }}>
      <StepUpProvider request={requestStepUp}>
        <SuperadminDbProvider>
          <SuperadminAlertsScreen />
        </SuperadminDbProvider>
      </StepUpProvider>
    </PlatformPermissionCheckerProvider>,
  );
};
const shownRows = () => screen.queryAllByTestId(/^system-alert-row-/);

it('lists alerts of the same moment page by page, each once, and drops a deleted one', async () => {
  const ids = addAlerts(60);
  const user = await show();
  await waitFor(() => expect(shownRows()).toHaveLength(25));
  expect(shownRows().map(({ textContent }) => textContent)).toEqual(
    ids.slice(0, 25).map((id) => expect.stringContaining(`about ${id}`)),
  );

  await user.click(screen.getByTestId(`system-alert-menu-${ids[3]}`));
  await user.click(await screen.findByTestId(`delete-system-alert-${ids[3]}`));
  await user.click(await screen.findByRole('button', { name: 'حذف' }));
  await waitFor(() => expect(server.upload).toHaveBeenCalledOnce());
  // The deleted alert was the fourth, so the 26th moves up and the page is full again: ids 0 to 2,
  // then 4 to 25.
  const left = ids.filter((_, index) => index !== 3).slice(0, 25);
  await waitFor(() =>
    expect(shownRows().map(({ dataset }) => dataset.testid)).toEqual(left.map((id) => `system-alert-row-${id}`)),
  );
});

it.each([
  ['after a press', (retry: HTMLElement) => retry.click()],
  ['once the server is back', () => void queryClient.refetchQueries({ type: 'active' })],
])('shows a list that could not be read at first, %s', async (_, askAgain) => {
  const reported = vi.spyOn(console, 'error').mockImplementation(() => {});
  // Without this, the query client could repeat the failed read by itself before the error is
  // shown.
  queryClient.setDefaultOptions({ queries: { ...queryClient.getDefaultOptions().queries, retry: false } });
  server.isAway = true;
  addAlerts(1);
  await show();
  const retry = await screen.findByRole('button', { name: 'إعادة المحاولة' });
  // Has to come before asking again, or the second read would fail like the first.
  server.isAway = false;
  act(() => askAgain(retry));
  await waitFor(() => expect(shownRows()).toHaveLength(1));
  reported.mockRestore();
});

/** Presses a button a second after the last one, as otherwise it would be ignored as a double tap. */
const press = async (user: Awaited<ReturnType<typeof show>>, testID: string) => {
  // Moves only Date, while real timers keep running, so waitFor and findBy still work.
  vi.setSystemTime(Date.now() + 1000);
  await user.click(await screen.findByTestId(testID));
};

it('publishes nothing without a fresh second factor, nor an alert that has expired meanwhile', async () => {
  const requestStepUp = vi.fn(async () => false);
  const user = await show({}, requestStepUp);
  await press(user, 'add-system-alert');
  await user.type(await screen.findByTestId('alert-message-ar'), 'صيانة الليلة');
  // The names are those of the steps being reached; three presses lead from the message to the
  // review.
  for (const _ of ['audience', 'lifetime', 'review']) await press(user, 'wizard-next');
  await press(user, 'form-submit');
  await screen.findByText('لم يكتمل تأكيد الهوية، ولم يُنشر التنبيه.');
  expect(screen.getByTestId('alert-review-messageAr').textContent).toContain('صيانة الليلة');
  expect(requestStepUp).toHaveBeenCalledOnce();

  // The expiry offered is a day after opening, rounded down to the hour. A wizard opened at 14:37
  // offers 14:00 the next day, which is past once a whole day has gone by.
  vi.setSystemTime(Date.now() + DAY_MS);
  await press(user, 'form-submit');
  // The refused form is back at the step with the expiry, where switching it off makes the alert
  // valid again.
  await press(user, 'alert-has-expiry');
  await press(user, 'wizard-next');
  expect(server.upload).not.toHaveBeenCalled();
  requestStepUp.mockResolvedValue(true);
  await press(user, 'form-submit');
  await waitFor(() => expect(screen.queryByTestId('create-alert-wizard')).toBeNull());
  expect(server.upload).toHaveBeenCalledOnce();
  expect(shownRows().map(({ textContent }) => textContent)).toEqual([expect.stringContaining('صيانة الليلة')]);
});

const support = ['superadmin_support'];
const allow = (action: string) => ({ on: 'system_alerts', action, effect: 'allow' }) as const;

// Reading and creating are independent: with create alone, the add button stands beside the notice
// that access is missing. The last case falls back on the owner's grants from `show`.
it.each<[Partial<Grants>, string[]]>([
  [{ roles: support }, ['platform-no-access']],
  [{ roles: support, overrides: [allow('create')] }, ['platform-no-access', 'add-system-alert']],
  [{ roles: support, overrides: [allow('read')] }, ['system-alert-row']],
  [{ roles: support, overrides: [allow('read'), allow('delete')] }, ['system-alert-row', 'system-alert-menu']],
  [{}, ['add-system-alert', 'system-alert-row', 'system-alert-menu']],
])('shows an operator with %j only what they may use: %j', async (grants, expected) => {
  addAlerts(1);
  await show(grants);
  // Waits until the screen has settled on either outcome. It accepts a single match, which is why
  // just one alert was added.
  await screen.findByTestId(/^platform-no-access|^system-alert-row/);
  const names = ['platform-no-access', 'add-system-alert', 'system-alert-row', 'system-alert-menu'];
  // Compares by prefix, since the ids of rows and menus end in the alert's id. The expected names
  // must follow the order of `names`.
  expect(names.filter((name) => screen.queryByTestId(new RegExp(`^${name}`)))).toEqual(expected);
});

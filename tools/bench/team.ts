/*
 * Times two things about a clinic's team: how fast the list of members opens, and how soon a
 * change made on the server reaches a member's signed-in device. For the second, changes are made
 * by direct calls to the server's functions in this process, while a browser signed in as the
 * assistant shows the result. The steps share that one account and depend on their order: each
 * starts from the rights and patients that the step before left on the device. Whatever happens,
 * the account is put back at the end.
 */
import { join } from 'node:path';
import { setTimeout } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { DEMO_CLINIC } from '../../apps/server/src/demo/demoClinic.ts';
import { rightsOf } from '../../apps/server/src/rights/rightsOf.ts';
import type { RunningServer } from '../../apps/server/src/startServer.ts';
import { changeMember } from '../../apps/server/src/team/changeMember.ts';
import { setMemberDisabled } from '../../apps/server/src/team/setMemberDisabled.ts';
import { updateMemberOverrides } from '../../apps/server/src/team/updateMemberOverrides.ts';
import { signInOn } from '../../e2e/support/clinic.ts';
import { dataSystemOf } from '../../e2e/support/dataSystemOf.ts';
import { fillsWindow } from './fillsWindow.ts';
import { medianOf } from './medianOf.ts';
import { openBrowser } from './openBrowser.ts';
import { waitForRest } from './openings.ts';
import type { Line } from './printTable.ts';
import { PRESS_MS, timeUntil } from './timeUntil.ts';

const RUNS = 7;
const LIST_LIMIT_MS = 100;
const CHANGE_LIMIT_MS = 1000;
const DOWNLOAD_PATIENCE_MS = 600_000;

/** Times the team from the press in the settings' menu to a window full of members. */
export const measureMembers = async (page: Page): Promise<Line> => {
  const times: number[] = [];
  for (let run = 0; run < RUNS; run++) {
    // Loads another settings page anew for each run, so that the list is never already open when
    // the press comes.
    await page.goto('/settings/wallets');
    const control = page.getByRole('link', { name: 'الفريق الطبي' });
    await control.waitFor();
    await waitForRest(page);
    const isShown = await fillsWindow(page, '[data-testid^=member-menu-]');
    const press = () => control.click({ delay: PRESS_MS });
    times.push(await timeUntil(page, { event: 'click', press, isShown, what: 'Opening the team' }));
  }
  return { name: '40 members of a clinic', unit: 'ms', limit: LIST_LIMIT_MS, value: medianOf(times) };
};

/** Begins to look for a text on a page, and returns a function that waits for it and tells when it appeared. */
const whenShown = async (page: Page, wanted: string): Promise<() => Promise<number>> => {
  // The promise is wrapped in an object: evaluateHandle would await a bare one, and the caller
  // could not make its change in between.
  const shown = await page.evaluateHandle(
    (wanted) => ({
      time: new Promise<number>((resolve) => {
        const look = () => {
          // The wall clock, since the start is taken in Node: performance.now() counts from
          // another origin in each page.
          if (document.body.textContent?.includes(wanted)) resolve(Date.now());
          else requestAnimationFrame(look);
        };
        look();
      }),
    }),
    wanted,
  );
  return () => shown.evaluate(({ time }) => time);
};

/** The time from the end of a session until the last of the device's tabs has hidden the clinic. */
const measureEndedSession = async (page: Page, end: () => void) => {
  // A tab of the same context shares the session with the first, as two tabs of one device do.
  const tab = await page.context().newPage();
  await tab.goto('/patients');
  await tab.getByTestId('patients').waitFor();
  await waitForRest(tab);
  // Both tabs must be watching before the session ends, or the time at which the text appeared
  // would be missed.
  const hidden = await Promise.all([page, tab].map((open) => whenShown(open, 'انتهت صلاحية الجلسة')));
  const startedAt = Date.now();
  end();
  const times = await Promise.all(hidden.map((hiddenAt) => hiddenAt()));
  await tab.close();
  // The slowest tab counts: if the two hide the clinic after 300 and 450 ms, the result is 450.
  return Math.max(...times) - startedAt;
};

/** Times how soon a change of a member shows on their own device, which has all that they may read. */
export const measureLiveRights = async ({ url, services }: RunningServer, folder: string): Promise<Line[]> => {
  const { accounts, rows } = services;
  const userIdOf = (member: string) => accounts.findAccount({ email: `${member}@demo.quorvelane.test` })?.id ?? '';
  const [ownerId, userId] = [userIdOf('owner'), userIdOf('assistant')];
  const place = { organizationId: DEMO_CLINIC, userId };
  const owner = rightsOf(rows, ownerId, DEMO_CLINIC);
  const membership = rows.find('user_organization_associations', { user_id: userId, organization_id: DEMO_CLINIC })[0];
  if (!owner || !membership) throw new Error('The demonstration lacks its owner or its assistant');
  // Gives or withdraws all four rights to patients together, and with them the right to add own
  // appointments.
  const mayView = (isAllowed: boolean) => {
    const patients = { view: isAllowed, add: isAllowed, edit: isAllowed, archive: isAllowed };
    const formValues = { patients, own_appointments: { add: isAllowed } };
    updateMemberOverrides(services, owner, { targetUserId: userId, formValues });
  };
  const setRole = (role: string) => {
    // Starts from the membership as it was first read, so only the roles and the date differ from
    // that. Roles are stored as a JSON list: 'admin' becomes '["admin"]'.
    const row = { ...membership, roles: JSON.stringify([role]), updated_at: new Date().toISOString() };
    changeMember(services, owner, place, [{ table: 'user_organization_associations', id: membership.id, row }]);
  };
  const setDisabled = (disabled: boolean) => {
    // Read afresh, because the role may have changed since the membership was first read; without
    // a row nothing is done.
    const now = rows.read('user_organization_associations', membership.id);
    if (now) setMemberDisabled(services, owner, now, disabled);
  };

  const context = await openBrowser(join(folder, 'assistant'), url, DOWNLOAD_PATIENCE_MS);
  try {
    const page = await context.newPage();
    await signInOn(page, 'assistant');
    /** Waits until the device has so many patients and rests: a busy one would hear late of the next change. */
    const hasPatients = async (count: number) => {
      const system = await dataSystemOf(page);
      // The count alone would not do: a database that has not synced yet also holds 0 patients,
      // and the right number may be there while a download still runs.
      const isCalm = () =>
        system.evaluate(async ({ powersync, currentStatus }, count) => {
          const patients = await powersync.get<{ count: number }>('select count(*) as count from patient_profiles');
          const { downloading } = powersync.currentStatus.dataFlowStatus;
          return patients.count === count && !downloading && currentStatus.isFirstSyncCompleted;
        }, count);
      // Asks twice a second, and has no deadline of its own.
      while (!(await isCalm())) await setTimeout(500);
    };
    // The server's own number of patients is what the device must reach.
    const all = rows.find('patient_profiles', { organization_id: DEMO_CLINIC }).length;
    await hasPatients(all);

    // The wanted text must not be on the page beforehand: the watcher would find it at once, and
    // the time would be zero or less. The watcher is in place before the change, which runs
    // synchronously and is itself part of the time.
    const measure = async (path: string, wanted: string, change: () => void) => {
      await page.goto(path);
      await page.getByRole('main').getByRole('heading').first().waitFor();
      await waitForRest(page);
      const shownAt = await whenShown(page, wanted);
      const startedAt = Date.now();
      change();
      return (await shownAt()) - startedAt;
    };
    const signedOut = await measureEndedSession(page, () => accounts.endSessions(userId));
    // The measurement before ended the assistant's sessions, so the device has to sign in and
    // catch up again.
    await signInOn(page, 'assistant');
    await hasPatients(all);
    const withdrawn = await measure('/patients', 'ليس لديك صلاحية', () => mayView(false));
    // Losing the right also empties the device of patients; that has to be finished before the
    // next change is timed.
    await hasPatients(0);
    const promoted = await measure('/tasks', 'الإحصائيات', () => setRole('admin'));
    // Undoes the promotion and the withdrawal, so that the dismissal is timed on a device that
    // shows patients again.
    setRole('assistant');
    mayView(true);
    await hasPatients(all);
    const dismissed = await measure('/patients', 'لا توجد عيادة', () => setDisabled(true));
    const line = (name: string, value: number): Line => ({ name, unit: 'ms', limit: CHANGE_LIMIT_MS, value });
    return [
      line('a withdrawn right on the open page of a phone', withdrawn),
      line('a new role there', promoted),
      line('a dismissal there', dismissed),
      { ...line('a device that was signed out elsewhere, until no tab shows patients', signedOut), limit: 2000 },
    ];
  } finally {
    // A failure may come while any of the changes is in force, so all three are undone, whichever
    // were made.
    setDisabled(false);
    setRole('assistant');
    mayView(true);
    await context.close();
  }
};

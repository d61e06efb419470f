/*
 * Starts a server, measures the wanted parts against it one after the other and prints a table for
 * each. `main` sorts the names into two groups: parts that need a browser with the whole clinic
 * share one, which `measureDevice` fills first, and the others run afterwards with just the server
 * and a folder. Both kinds go through `report`, which contains a failure within its part. The
 * server and the folder exist from before the first part until after the last.
 */
import { mkdtempSync, rmSync, statSync } from 'node:fs';
import { cpus, loadavg, tmpdir } from 'node:os';
import { join } from 'node:path';
import type { JSHandle, Page } from 'playwright-core';
import { withDeadline } from '../../apps/clinic/src/library/session/deadlines.ts';
import { type RunningServer, startServer } from '../../apps/server/src/startServer.ts';
import { PASSWORD, webRoot } from '../../e2e/support/clinic.ts';
import { type DataSystem, dataSystemOf } from '../../e2e/support/dataSystemOf.ts';
import { measureAppointmentForm } from './appointmentForm.ts';
import { measureCalendar } from './calendar.ts';
import { measureCalendarScreen } from './calendarScreen.ts';
import { measureCalendarSearch } from './calendarSearch.ts';
import { measureDatabaseUsage } from './databaseUsage.ts';
import { measureDocuments } from './documents.ts';
import { measureDownload, measureSlowDownload } from './download.ts';
import { measureExport } from './export.ts';
import { FIRST_LOAD_LIMIT, firstLoadOf, packagesInFirstLoad } from './firstLoad.ts';
import { measureFirstVisit } from './firstVisit.ts';
import { measureHome } from './home.ts';
import { measureFigures, measureInsights } from './insights.ts';
import { measureInvites } from './invites.ts';
import { measureLedger, measureLedgerOpening } from './ledger.ts';
import { busiest } from './lists.ts';
import { measureMap } from './map.ts';
import { busiestDoctor, measureMemberAccount, measureMemberAccountOpening } from './memberAccount.ts';
import { openNativeDatabase } from './nativeDatabase.ts';
import { openBrowser } from './openBrowser.ts';
import { measureTreatmentForm, waitForRest } from './openings.ts';
import { measurePages } from './pages.ts';
import { measurePatientImport } from './patientImport.ts';
import { measurePatientLists } from './patientLists.ts';
import { type Line, printTable } from './printTable.ts';
import { measureQuickPayment } from './quickPayment.ts';
import { measureReloads } from './reloads.ts';
import { measureSavesOnBusyComputer } from './saves.ts';
import { measureServices } from './services.ts';
import { measureSettings } from './settings.ts';
import { measureSmallQueries } from './smallQueries.ts';
import { measureSupport } from './support.ts';
import { measureLiveRights, measureMembers } from './team.ts';
import { PATIENCE_MS } from './timeUntil.ts';
import { measureTransfers } from './transfers.ts';
import { measureTreatmentLists } from './treatmentLists.ts';
import { measureWrites } from './writes.ts';

/**
 * Ten minutes, both for the download as a whole and for each wait of the browser while it runs.
 */
const DOWNLOAD_PATIENCE_MS = 600_000;

/** A device that has the whole clinic, with the patients on its screen. */
type Device = {
  native: ReturnType<typeof openNativeDatabase>;
  page: Page;
  system: JSHandle<DataSystem>;
  organizationId: string;
  /** The patient with the most treatments. */
  patientId: string;
};

/**
 * Reads the sizes from the build on disk and visits the server just for the last line.
 */
const measureFirstLoad = async ({ url }: RunningServer, folder: string): Promise<Line[]> => {
  // The source maps are looked for in a folder beside the build: `dist/web` would become
  // `dist/maps`. The limit below is checked against the build that is served, not against this
  // one.
  const shares = packagesInFirstLoad(webRoot.replace(/web$/, 'maps'));
  console.log(`\nWhose scripts: ${shares.map(({ name, size }) => `${name} ${size.toFixed(0)} kB`).join(', ')}`);
  const build = statSync(join(webRoot, 'version.json'));
  return [
    { name: 'a look for a newer build', unit: 'kB', limit: 1, value: build.size / 1000 },
    { name: 'scripts that every start waits for', unit: 'kB', limit: FIRST_LOAD_LIMIT, value: firstLoadOf(webRoot) },
    await measureFirstVisit(url, folder),
  ];
};

/**
 * Lets a part return one line or several, at once or later. `report` brings all four forms
 * together.
 */
type Measured = Line | Line[] | Promise<Line | Line[]>;

/** What is measured on one device, part by part. */
const ON_DEVICE: Record<string, (device: Device) => Measured> = {
  // `ids` is what remains of the device after the two databases, so it carries the organization
  // and the patient.
  smallQueries: ({ system, native, ...ids }) => measureSmallQueries(system, native, ids),
  writes: ({ system, native, organizationId }) => measureWrites(system, native, organizationId),
  patientLists: ({ system, native, organizationId }) => measurePatientLists(system, native, organizationId),
  treatmentLists: ({ system, native, organizationId }) => measureTreatmentLists(system, native, organizationId),
  ledger: ({ system, native, organizationId }) => measureLedger(system, native, organizationId),
  figures: ({ system, native, organizationId }) => measureFigures(system, native, organizationId),
  memberAccount: ({ system, native, organizationId }) => measureMemberAccount(system, native, organizationId),
  databaseUsage: ({ system }) => measureDatabaseUsage(system),
  calendarSearch: ({ system, native, organizationId }) => measureCalendarSearch(system, native, organizationId),
  pages: ({ page, native, patientId }) => measurePages(page, native, patientId),
  // Each part starts on the list of patients, so the ones that measure a form first go to the
  // patient's page themselves.
  treatmentForm: async ({ page, patientId }) => {
    await page.goto(`/patients/${patientId}`);
    return measureTreatmentForm(page);
  },
  appointmentForm: async ({ page, patientId }) => {
    await page.goto(`/patients/${patientId}`);
    return measureAppointmentForm(page);
  },
  quickPayment: ({ page, patientId }) => measureQuickPayment(page, patientId),
  ledgerOpening: ({ page }) => measureLedgerOpening(page),
  export: ({ page }) => measureExport(page),
  // The doctor is looked up in the page's database first, since that part needs to know whose
  // account to open.
  memberAccountOpening: async ({ page, system }) => measureMemberAccountOpening(page, await busiestDoctor(system)),
  insights: ({ page }) => measureInsights(page),
  settings: ({ page }) => measureSettings(page),
  services: ({ page }) => measureServices(page),
  members: ({ page }) => measureMembers(page),
  invites: ({ page }) => measureInvites(page),
  support: ({ page }) => measureSupport(page),
  home: ({ page }) => measureHome(page),
  documents: ({ page }) => measureDocuments(page),
  transfers: ({ page }) => measureTransfers(page),
  calendarScreen: ({ page }) => measureCalendarScreen(page),
  // Gets the whole browser context instead of the one page.
  calendar: ({ page }) => measureCalendar(page.context()),
  reloads: ({ page }) => measureReloads(page),
};

/** What needs no such device. The folder is for the browsers that these parts open. */
const ELSEWHERE: Record<string, (server: RunningServer, folder: string) => Measured> = {
  firstLoad: measureFirstLoad,
  slowDownload: measureSlowDownload,
  map: measureMap,
  saves: measureSavesOnBusyComputer,
  liveRights: measureLiveRights,
  patientImport: measurePatientImport,
};

/** Prints each part when it is done. One that fails doesn't end the rest. */
const report = async (name: string, measure: () => Measured) => {
  // The part is passed as a function and called in here, so an error thrown at once is caught just
  // like a rejected promise.
  try {
    // `flat` makes one list of either form: a single line gives `[line]`, and `[a, b]` inside the
    // outer array becomes `[a, b]` again.
    printTable([await measure()].flat());
  } catch (error) {
    // Sets the exit code without ending the process, so the remaining parts still run while the
    // command as a whole counts as failed.
    console.error(`\n${name} could not be measured:`, error);
    process.exitCode = 1;
  }
};

/**
 * Fills one browser with the whole clinic and runs all named parts in it, in the order of
 * `ON_DEVICE`. The parts share the data, so what one of them leaves behind is there for the next.
 */
const measureDevice = async (names: readonly string[], { url }: RunningServer, folder: string, dataDir: string) => {
  const native = openNativeDatabase(dataDir);
  const context = await openBrowser(folder, url, DOWNLOAD_PATIENCE_MS);
  try {
    console.log('Downloading the clinic into an empty browser …');
    const page = context.pages()[0] ?? (await context.newPage());
    // This has to come first, because the later parts count on a device that has everything. It
    // doesn't go through `report`: if it fails, the whole run ends, as nothing after it could be
    // measured.
    printTable(await withDeadline(measureDownload(page), DOWNLOAD_PATIENCE_MS, 'The download of the clinic'));
    // The long patience was for the download alone. From here on, a missing element should fail
    // its part sooner.
    context.setDefaultTimeout(PATIENCE_MS);
    // The ids are taken from the downloaded data: the organization with the most patients and,
    // below, the patient with the most treatments.
    const [organizationId = ''] = await busiest(await dataSystemOf(page), 'organization_id', 'patient_profiles');
    const [patientId = ''] = await busiest(await dataSystemOf(page), 'patient_profile_id', 'treatments');
    for (const name of names) {
      await report(name, async () => {
        // Loads the application anew before each part, so that none starts on the screen where the
        // one before it ended.
        await page.goto('/patients');
        await page.getByTestId('patients').waitFor();
        await waitForRest(page);
        // Fetched again for each part, because a handle into the page is lost when the page is
        // loaded anew.
        const system = await dataSystemOf(page);
        // The names come from the keys of `ON_DEVICE`, so the empty list is there for the type
        // checker.
        return ON_DEVICE[name]?.({ native, page, system, organizationId, patientId }) ?? [];
      });
    }
  } finally {
    // Reached after a failed download too, so neither the browser nor the native database stays
    // open.
    await context.close();
    native.close();
  }
};

/** Measures the parts with these names, or all. */
const main = async (names: readonly string[]) => {
  const all = [...Object.keys(ON_DEVICE), ...Object.keys(ELSEWHERE)];
  const unknown = names.filter((name) => !all.includes(name));
  // Checked before the server starts, so a mistyped name ends the run at once and lists the names
  // that exist.
  if (unknown.length > 0) throw new Error(`No part is called ${unknown.join(' or ')}. There are: ${all.join(', ')}`);
  // Without names, everything is wanted.
  const isWanted = (name: string) => names.length === 0 || names.includes(name);
  const dataDir = process.env.DATA_DIR ?? '';
  // Port 0 lets the system choose a free one; the parts take the address from `server.url`.
  const server = await startServer({ dataDir, port: 0, webRoot, demo: { password: PASSWORD } });
  const folder = mkdtempSync(join(tmpdir(), 'quorvelane-bench-'));
  try {
    const onDevice = Object.keys(ON_DEVICE).filter(isWanted);
    // Skipped when none of these parts is wanted, which saves the whole download. `home` needs it,
    // for instance, while `map` alone does not.
    if (onDevice.length > 0) await measureDevice(onDevice, server, folder, dataDir);
    // By now the shared browser is closed, so it doesn't take computing time from these parts.
    for (const [name, measure] of Object.entries(ELSEWHERE)) {
      if (isWanted(name)) await report(name, () => measure(server, folder));
    }
    console.log(
      `\nLoad ${loadavg()[0]?.toFixed(1)} on ${cpus().length} processors; the native column tells how fast the machine is now.`,
    );
  } finally {
    // The server stops before the folder is removed, and both happen after a failure as well.
    await server.stop();
    rmSync(folder, { recursive: true, force: true });
  }
};

// The first two arguments are the runtime and the script, so `ledger home` after them becomes
// `['ledger', 'home']`. What ends up here are errors outside the parts, such as an unknown name or
// a failed download.
main(process.argv.slice(2)).catch((error: unknown) => {
  console.error(error);
  process.exitCode = 1;
});

import { mkdtempSync, rmSync, statSync } from 'node:fs';
import { cpus, loadavg, tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { DAY_MS } from '@quorvelane/domain/durations';
import { lastStageOf } from '@quorvelane/domain/syncStages';
import type { BrowserContext, JSHandle, Page } from 'playwright-core';
import { withDeadline } from '../../apps/clinic/src/library/session/deadlines.ts';
import { startServer } from '../../apps/server/src/startServer.ts';
import { PASSWORD, signInOn, webRoot } from '../../e2e/support/clinic.ts';
import type { Query } from '../../e2e/support/compileQuery.ts';
import { type DataSystem, dataSystemOf } from '../../e2e/support/dataSystemOf.ts';
import { measureAppointmentForm } from './appointmentForm.ts';
import { memoryOf } from './browserMemory.ts';
import { measureCalendar } from './calendar.ts';
import { measureCalendarScreen } from './calendarScreen.ts';
import { measureCalendarSearch } from './calendarSearch.ts';
import { measureDatabaseUsage } from './databaseUsage.ts';
import { measureDocuments } from './documents.ts';
import { measureExport } from './export.ts';
import { FIRST_LOAD_LIMIT, firstLoadOf, packagesInFirstLoad } from './firstLoad.ts';
import { measureHome } from './home.ts';
import { measureFigures, measureInsights } from './insights.ts';
import { measureInvites } from './invites.ts';
import { measureLedger, measureLedgerOpening } from './ledger.ts';
import { measureMap } from './map.ts';
import { medianOf } from './medianOf.ts';
import { busiestDoctor, measureMemberAccount, measureMemberAccountOpening } from './memberAccount.ts';
import { openNativeDatabase } from './nativeDatabase.ts';
import { openBrowser } from './openBrowser.ts';
import { measureOpening, measureTreatmentForm, waitForRest } from './openings.ts';
import { measurePages } from './pages.ts';
import { measurePatientImport } from './patientImport.ts';
import { measurePatientLists } from './patientLists.ts';
import { printTable } from './printTable.ts';
import {
  calendarItemsQuery,
  filterChoicesQueries,
  firstTasksQuery,
  homeWidgetQueries,
  measure,
  measureInPage,
  moneyByDayQuery,
  namesakesQuery,
  patientTreatmentsQuery,
  priceListQuery,
  recordListQuery,
  recordSearch,
  walletTotalsQuery,
} from './queries.ts';
import { measureQuickPayment } from './quickPayment.ts';
import { measureSavesOnBusyComputer, watchSaves } from './saves.ts';
import { measureServices, servicesQuery } from './services.ts';
import { measureSettings } from './settings.ts';
import { measureSupport } from './support.ts';
import { measureLiveRights, measureMembers } from './team.ts';
import { PATIENCE_MS } from './timeUntil.ts';
import { measureTransfers } from './transfers.ts';
import { measureTreatmentLists } from './treatmentLists.ts';

const DOWNLOAD_PATIENCE_MS = 600_000;

const processIdOf = async (context: BrowserContext) => {
  const session = await context.browser()?.newBrowserCDPSession();
  const { processInfo } = (await session?.send('SystemInfo.getProcessInfo')) ?? { processInfo: [] };
  return processInfo.find(({ type }) => type === 'browser')?.id ?? 0;
};

/** Signs in on an empty device and follows the download to its end. */
const downloadClinic = async (context: BrowserContext, page: Page) => {
  const processId = await processIdOf(context);
  let memory = 0;
  const watch = setInterval(() => {
    memory = Math.max(memory, memoryOf(processId) ?? 0);
  }, 500).unref();

  await page.goto('/');
  const isPressed = page.waitForRequest(/\/auth\/v1\/token/).then(() => performance.now());
  await signInOn(page, 'owner');
  const startedAt = await isPressed;
  const secondsSince = () => (performance.now() - startedAt) / 1000;
  await page.getByTestId('patients').waitFor();
  const usable = secondsSince();

  const system = await dataSystemOf(page);
  const pageQuery = await recordListQuery(system, 'patient_profiles');
  const times: number[] = [];
  const endSaves = watchSaves(system);
  let allPatients: number | undefined;
  let allButPictures: number | undefined;
  for (;;) {
    const { areAllThere, isUsable, isOver } = await system.evaluate(
      ({ powersync, currentStatus }, stage) => ({
        areAllThere: powersync.currentStatus.statusForPriority(stage)?.hasSynced,
        isUsable: currentStatus.isFirstSyncCompleted,
        isOver: currentStatus.prioritySyncCompletion[4],
      }),
      lastStageOf(1),
    );
    if (areAllThere) allPatients ??= secondsSince();
    if (isUsable) allButPictures ??= secondsSince();
    if (isOver) break;
    times.push(await measureInPage(system, [pageQuery], 1));
    await pause(200);
  }
  clearInterval(watch);
  return {
    system,
    pageQuery,
    usable,
    allPatients,
    allButPictures,
    whole: secondsSince(),
    saveMeanwhile: await endSaves(),
    pageMeanwhile: medianOf(times),
    memory: memory || undefined,
  };
};

/** Times a new patient from the local write to the list. The writes bypass the upload queue, and are removed again. */
const measureWriteOnScreen = async (system: JSHandle<DataSystem>, organizationId: string) =>
  system.evaluate(async ({ powersync }, organizationId) => {
    const times: number[] = [];
    for (let run = 0; run < 15; run++) {
      const name = `قياس${Math.random().toString(36).slice(2)}`;
      const now = new Date().toISOString();
      const isShown = new Promise<void>((resolve) => {
        const observer = new MutationObserver(() => {
          if (!document.body.textContent?.includes(name)) return;
          observer.disconnect();
          requestAnimationFrame(() => resolve());
        });
        observer.observe(document.body, { subtree: true, childList: true, characterData: true });
      });
      const startedAt = performance.now();
      await powersync.execute(
        `insert into ps_data__patient_profiles (id, data)
        values (uuid(), json_object('organization_id', ?, 'first_name', ?, 'created_at', ?, 'updated_at', ?))`,
        [organizationId, name, now, now],
      );
      await isShown;
      times.push(performance.now() - startedAt);
      await new Promise((resolve) => setTimeout(resolve, 200));
    }
    await powersync.execute(`delete from ps_data__patient_profiles where data ->> 'first_name' glob 'قياس*'`);
    return times.sort((a, b) => a - b)[7] ?? Number.NaN;
  }, organizationId);

/** Times the page of a patient from the tap in the list; each is opened for the first time. */
const measurePatientPage = async (page: Page) => {
  const times: number[] = [];
  for (let index = 0; index < 5; index++) {
    const control = page.locator('a[data-testid^=patient-row-]').nth(index);
    times.push(await measureOpening(page, { control, wanted: '[data-testid=patient-edit]' }));
  }
  return medianOf(times);
};

const measureReload = async (page: Page) => {
  const times: number[] = [];
  for (let run = 0; run < 5; run++) {
    // Waits until the database has tidied itself up, as it does in the first quiet moment.
    await pause(3000);
    const startedAt = performance.now();
    await page.reload();
    // This looks once a frame. A locator looks so seldom that it would add up to half a second.
    await page.waitForFunction(() => document.querySelector('[data-testid^=patient-row-]'));
    times.push((performance.now() - startedAt) / 1000);
  }
  return medianOf(times);
};

/** A cheap laptop is slower by this factor. Browsers throttle only the page, not the worker of its database. */
const SLOWDOWN = 4;

const measureSlowComputer = async (page: Page) => {
  const session = await page.context().newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
  const reload = await measureReload(page);
  await waitForRest(page);
  const patientPage = await measurePatientPage(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: 1 });
  return { reload, patientPage };
};

const main = async () => {
  const dataDir = process.env.DATA_DIR ?? '';
  const server = await startServer({ dataDir, port: 0, webRoot, demo: { password: PASSWORD } });
  const folder = mkdtempSync(join(tmpdir(), 'quorvelane-bench-'));
  const native = openNativeDatabase(dataDir);
  const context = await openBrowser(folder, server.url, DOWNLOAD_PATIENCE_MS);
  try {
    const page = await context.newPage();
    console.log('Downloading the clinic into an empty browser …');
    const download = await withDeadline(
      downloadClinic(context, page),
      DOWNLOAD_PATIENCE_MS,
      'The download of the clinic',
    );
    const { system, pageQuery } = download;
    context.setDefaultTimeout(PATIENCE_MS);
    console.log('Measuring …');

    const besideNative = async (queries: readonly Query[]) => ({
      value: await measureInPage(system, queries),
      native: await measure(native.prepare(queries)),
    });
    const [clinic] = await system.evaluate(({ powersync }) =>
      powersync.getAll<{ id: string }>(
        'select organization_id as id from patient_profiles group by 1 order by count(*) desc limit 1',
      ),
    );
    const organizationId = clinic?.id ?? '';
    const now = new Date();
    const weekAgo = new Date(now.getTime() - 7 * DAY_MS);

    const patients = await besideNative([pageQuery]);
    const calendar = await besideNative([calendarItemsQuery(organizationId, weekAgo, now)]);
    const [patient] = await system.evaluate(({ powersync }) =>
      powersync.getAll<{ id: string }>(
        'select patient_profile_id as id from treatments group by 1 order by count(*) desc limit 1',
      ),
    );
    const treatments = await besideNative([patientTreatmentsQuery(patient?.id ?? '')]);
    const services = await besideNative([priceListQuery(organizationId)]);
    const catalogue = await besideNative([servicesQuery(organizationId)]);
    const tasks = await besideNative([firstTasksQuery(organizationId)]);
    const homeWidget = homeWidgetQueries(organizationId);
    const widgetAppointments = await besideNative([homeWidget.appointments]);
    const widgetTasks = await besideNative([homeWidget.tasks]);
    const wallets = await besideNative([walletTotalsQuery(organizationId)]);
    const moneyByDay = await besideNative([moneyByDayQuery(organizationId)]);
    const filterChoices = filterChoicesQueries(organizationId, patient?.id ?? '');
    const patientChoices = await besideNative([filterChoices.patients]);
    const pickerRows = await system.evaluate(({ powersync }) =>
      powersync.getAll<{ id: string }>('select id from patient_profiles limit 100'),
    );
    const namesakes = await besideNative([namesakesQuery(pickerRows.map(({ id }) => id))]);
    const treatmentChoices = await besideNative([filterChoices.treatments]);
    const patientLists = await measurePatientLists(system, native, organizationId);
    const treatmentLists = await measureTreatmentLists(system, native, organizationId);
    const ledger = await measureLedger(system, native, organizationId);
    const figures = await measureFigures(system, native, organizationId);
    const memberAccount = await measureMemberAccount(system, native, organizationId);
    const doctorId = await busiestDoctor(system);
    const databaseUsage = await measureDatabaseUsage(system);
    const calendarSearch = await measureCalendarSearch(system, native, organizationId);
    const search = await besideNative(await recordSearch(system, 'مح'));
    const write = await withDeadline(
      measureWriteOnScreen(system, organizationId),
      PATIENCE_MS,
      'Showing what was written',
    );
    const nativeWrite = native.prepare([
      { sql: 'insert into patient_profiles (id, organization_id) values (hex(randomblob(16)), ?)', parameters: [''] },
      pageQuery,
    ]);
    const patientPage = await measurePatientPage(page);
    const pages = await measurePages(page, native, patient?.id ?? '');
    await page.goto(`/patients/${patient?.id}`);
    const treatmentForm = await measureTreatmentForm(page);
    const appointmentForm = await measureAppointmentForm(page);
    const quickPayment = await measureQuickPayment(page, patient?.id ?? '');
    const ledgerOpening = await measureLedgerOpening(page);
    const exported = await measureExport(page);
    const memberAccountOpening = await measureMemberAccountOpening(page, doctorId);
    const insights = await measureInsights(page);
    const settings = await measureSettings(page);
    const priceList = await measureServices(page);
    const members = await measureMembers(page);
    const invites = await measureInvites(page);
    const support = await measureSupport(page);
    const map = await measureMap(server);
    const home = await measureHome(page);
    const documents = await measureDocuments(page);
    const transfers = await measureTransfers(page);
    const calendarScreen = await measureCalendarScreen(page);
    const calendarGrid = await measureCalendar(context);
    await page.goto('/patients');
    const reload = await measureReload(page);
    const slow = await measureSlowComputer(page);

    printTable([
      { name: 'first page of patients', unit: 'ms', limit: 8, ...patients },
      { name: 'one week of the calendar', unit: 'ms', limit: 60, ...calendar },
      { name: 'the treatments of the patient who has the most', unit: 'ms', limit: 30, ...treatments },
      { name: 'the price list to choose from', unit: 'ms', limit: 40, ...services },
      { name: 'the whole price list', unit: 'ms', limit: 40, ...catalogue },
      { name: 'first page of tasks', unit: 'ms', limit: 20, ...tasks },
      { name: 'the next appointments for the home screen', unit: 'ms', limit: 10, ...widgetAppointments },
      { name: 'the next tasks for the home screen', unit: 'ms', limit: 10, ...widgetTasks },
      { name: 'what lies in each wallet', unit: 'ms', ...wallets },
      { name: 'the money of this month by day', unit: 'ms', limit: 30, ...moneyByDay },
      { name: '50 patients to filter a list by', unit: 'ms', limit: 20, ...patientChoices },
      { name: 'which of 100 patients are called like others', unit: 'ms', ...namesakes },
      { name: 'the treatments of that patient to filter by', unit: 'ms', limit: 30, ...treatmentChoices },
      { name: 'search for two letters, with highlights', unit: 'ms', limit: 10, ...search },
      { name: 'a local write on screen', unit: 'ms', limit: 70, value: write, native: await measure(nativeWrite) },
      { name: 'a patient opened', unit: 'ms', value: patientPage },
      ...treatmentForm,
      ...appointmentForm,
      ...quickPayment,
      ledgerOpening,
      exported,
      ...memberAccountOpening,
      ...figures,
      ...insights,
      settings,
      ...priceList,
      members,
      invites,
      support,
      map,
      home,
      ...documents,
      ...transfers,
      ...databaseUsage,
      ...calendarScreen,
      { name: 'patients usable after signing in on an empty device', unit: 's', limit: 5, value: download.usable },
      { name: 'all patients on the device', unit: 's', value: download.allPatients },
      { name: 'first page of patients while the rest arrives', unit: 'ms', limit: 10, value: download.pageMeanwhile },
      { name: 'longest wait of a save while the rest arrives', unit: 's', limit: 1, value: download.saveMeanwhile },
      { name: 'the whole clinic without pictures on the device', unit: 's', value: download.allButPictures },
      { name: 'the whole clinic on the device', unit: 's', limit: 65, value: download.whole },
      { name: 'from reload to the list', unit: 's', limit: 1.2, value: reload },
      { name: 'from reload to the list, on a slow computer', unit: 's', limit: 3, value: slow.reload },
      { name: 'a patient opened, on a slow computer', unit: 'ms', limit: 500, value: slow.patientPage },
      {
        name: 'a look for a newer build',
        unit: 'kB',
        limit: 1,
        value: statSync(join(webRoot, 'version.json')).size / 1000,
      },
      { name: 'scripts that every start waits for', unit: 'kB', limit: FIRST_LOAD_LIMIT, value: firstLoadOf(webRoot) },
      { name: 'memory of the whole browser, at most', unit: 'MB', limit: 1000, value: download.memory },
    ]);
    printTable(pages);
    printTable(patientLists);
    printTable(treatmentLists);
    printTable(ledger);
    printTable(memberAccount);
    printTable(calendarSearch);
    printTable(calendarGrid);
    await context.close();
    printTable([await measureSavesOnBusyComputer(server, folder)]);
    printTable(await measureLiveRights(server, folder));
    printTable(await measurePatientImport());
    const shares = packagesInFirstLoad(webRoot.replace(/web$/, 'maps'));
    console.log(`\nWhose scripts: ${shares.map(({ name, size }) => `${name} ${size.toFixed(0)} kB`).join(', ')}`);
    console.log(
      `\nLoad ${loadavg()[0]?.toFixed(1)} on ${cpus().length} processors; the native column tells how fast the machine is now.`,
    );
  } finally {
    await context.close();
    await server.stop();
    native.close();
    rmSync(folder, { recursive: true, force: true });
  }
};

main().catch((error: unknown) => {
  console.error(error);
  process.exitCode = 1;
});

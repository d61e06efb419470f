import { execFileSync } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { cpSync, existsSync, mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import { type PermissionKey, permissionOf } from '@quorvelane/domain/permissions';
import type { TableName } from '@quorvelane/domain/tables';
import type { BrowserContext, Page } from 'playwright-core';
import { factorsOf } from '../../apps/server/src/auth/secondFactors/factors.ts';
import type { PublicSettings } from '../../apps/server/src/publicSettings.ts';
import { startServer } from '../../apps/server/src/startServer.ts';
import { applyChange } from '../../apps/server/src/sync/applyChange.ts';
import { skipDiskWaits } from '../../apps/server/src/test/skipDiskWaits.ts';
import { PATIENCE_MS } from '../../tools/patience.mts';
import { dataSystemOf } from './dataSystemOf.ts';
import { type BrowserOptions, launchBrowser } from './launchBrowser.ts';
import { openPhone } from './phone/openPhone.ts';
import type { System } from './phone/phone.types.ts';
import { processIdOf } from './processIdOf.ts';
import { openBrowsers, testBrowsers } from './testBrowsers.ts';
import { startTlsProxy } from './tlsProxy.ts';

export const webRoot = fileURLToPath(new URL('../../apps/clinic/dist-web', import.meta.url));
export const PASSWORD = 'journey-1234';

export const PHONE = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true };
export const DESKTOP = { viewport: { width: 1440, height: 900 } };

export type Member = 'owner' | 'doctor' | 'assistant' | 'receptionist';

/** People who run the service. */
type Operator = 'owner' | 'reseller' | 'support';
const addressOf = (operator: Operator) => `platform-${operator}@demo.quorvelane.test`;

/**
 * The folder that `prepareClinic` has filled with the server's data and a device of each member; not set in Firefox.
 */
const { PREPARED_CLINIC, FIREFOX } = process.env;
const DEVICES = 'devices';

/**
 * Browsers keep data by origin. All servers have this one for them, whatever their port is, so that a copied device
 * finds its data. Only the browsers know it: what Node asks of a server goes to `server.url`.
 */
const ORIGIN = 'http://localhost:3999';

/**
 * Switches off the compilers that optimise. Each journey opens new browsers, whose work is over before that pays: it
 * took a twelfth of all processor time.
 */
const QUICK_START = '--js-flags=--liftoff-only,--no-maglev,--no-turbofan';

/**
 * Errors on a console that are no faults. Browsers and phones report them when the server is away, and Firefox when a
 * library tries whether it may compile, when a page is left while its service worker still answers, and when a page
 * that allows no pictures has no icon.
 */
const HARMLESS = [
  /net::ERR_|WebSocket connection|Failed to fetch|لم يُجِب الخادم|NetworkError when|Unable to resolve host|status of 50[234]/,
  // The store of the support's conversations logs that it can't reach the server. The screens say so, too.
  /^\[QueryCollection\] Error observing query support/,
  /blocked a JavaScript eval|Failed to load ‘’. A ServiceWorker|\/favicon.ico because it violates/,
];
const isHarmless = (message: string) => HARMLESS.some((known) => known.test(message));

/** Fills in the form of the sign-in, where that is open, and sends it. */
export const enterPassword = async (page: Page, email: string) => {
  await page.getByTestId('email-or-phone-input').fill(email);
  await page.getByTestId('password-input').fill(PASSWORD);
  await page.getByTestId('sign-in-button').click();
};

export const signInOn = async (page: Page, member: Member) => {
  await page.goto('/auth/sign-in');
  await enterPassword(page, `${member}@demo.quorvelane.test`);
  await page.getByRole('heading', { name: 'المرضى' }).waitFor();
};

/** Signs out by the profile menu, and agrees that the device is wiped. */
export const signOutOn = async (page: Page) => {
  await page.getByTestId('profile-button').click();
  await page.getByRole('menuitem', { name: 'تسجيل الخروج' }).click();
  await page.getByRole('button', { name: 'مسح بيانات هذا الجهاز والخروج' }).click();
};

/** Opens the clinic on a copied device, and waits for what has changed since it was prepared. */
const comeBackOn = async (page: Page) => {
  await page.goto('/');
  await page.getByRole('heading', { name: 'المرضى' }).waitFor();
  const system = await dataSystemOf(page);
  await system.evaluate(({ powersync }) =>
    powersync.waitForStatus(({ lastSyncedAt }) => Number(lastSyncedAt) > performance.timeOrigin),
  );
};

/**
 * The demonstration clinic on a server of its own, with a browser. A journey without a network stops the server: the
 * browser's own switch does not reach the sync's stream.
 *
 *     const clinic = await openClinic();
 *     const rana = await clinic.signIn('owner');
 *
 * With `publicly`, the server is empty, and behind a proxy with an `https:` address: as clinics have it.
 */
export const openClinic = async (
  dataDir = mkdtempSync(join(tmpdir(), 'quorvelane-journey-')),
  build = webRoot,
  publicly?: PublicSettings,
) => {
  if (!existsSync(join(build, 'index.html'))) throw new Error('Build the web application first: npm test -- journeys');
  const prepared = publicly ? undefined : PREPARED_CLINIC;
  const preparedDevices = join(prepared ?? dataDir, DEVICES);
  if (prepared) cpSync(prepared, dataDir, { recursive: true, filter: (path) => path !== preparedDevices });
  const origin = publicly?.origin ?? (FIREFOX ? undefined : ORIGIN);
  // What was prepared has all of the demonstration, and checking each member's password again takes seconds.
  const demo = prepared || publicly ? undefined : { password: PASSWORD };
  const server = await startServer({ dataDir, port: 0, origin, publicly, webRoot: build, demo });
  skipDiskWaits(server);
  const proxy = publicly && (await startTlsProxy(publicly.origin, server.url));
  const { host, port } = new URL(origin ?? ORIGIN);
  const browserArgs = [
    QUICK_START,
    `--host-resolver-rules=MAP ${port ? host : `${host}:443`} ${proxy?.host ?? new URL(server.url).host}`,
    ...(proxy ? [`--ignore-certificate-errors-spki-list=${proxy.keyHash}`] : []),
  ];
  const unusedDevices = new Set(existsSync(preparedDevices) ? readdirSync(preparedDevices) : []);
  const devices: { close(): Promise<void> }[] = [];
  const reopenings = new WeakMap<BrowserContext, () => Promise<Page>>();
  const faults: string[] = [];
  const addFault = (fault: string) => {
    if (!isHarmless(fault)) faults.push(fault);
  };
  const readMessages = new Set<number>();

  /** Opens a new device; `name` is that of its folder. */
  const openDevice = async (options: BrowserOptions = {}, name: string = randomUUID()): Promise<Page> => {
    const context = await launchBrowser(join(dataDir, DEVICES, name), {
      baseURL: origin ?? server.url,
      ...options,
      args: [...browserArgs, ...(options.args ?? [])],
    });
    devices.push(context);
    openBrowsers.set(context, faults);
    context.once('close', () => openBrowsers.delete(context));
    reopenings.set(context, () => openDevice(options, name));
    context.setDefaultTimeout(PATIENCE_MS);
    const page = context.pages()[0] ?? (await context.newPage());
    page.on('pageerror', (error) => faults.push(String(error.stack ?? error)));
    page.on('console', (message) => {
      // What can't be loaded is named only by its place.
      if (message.type() === 'error') addFault(`${message.text()} ${message.location().url}`);
    });
    return page;
  };

  /**
   * Ends a device as a power cut does: at once, with all processes of its browser. Gives the function that opens it
   * again, with what it had stored by then.
   */
  const cutOff = async (page: Page): Promise<() => Promise<Page>> => {
    const context = page.context();
    const id = await processIdOf(context);
    if (id === 0) throw new Error('The browser does not tell its process');
    // Where a script starts the browser, as Debian's do, the group is named after that.
    const group = Number(execFileSync('ps', ['-o', 'pgid=', '-p', `${id}`], { encoding: 'utf8' }));
    const isClosed = new Promise((resolve) => context.once('close', resolve));
    process.kill(-group, 'SIGKILL');
    await isClosed;
    return reopenings.get(context) as () => Promise<Page>;
  };

  /** A phone on which the application has just been installed, and nobody has signed in. */
  const openNewPhone = async ({ system = 'android' }: { system?: System } = {}) => {
    const folder = join(dataDir, DEVICES, randomUUID());
    const phone = await openPhone({ system, folder, server: server.url }, addFault);
    devices.push(phone);
    return phone;
  };

  /** Signs a member in on a device that has nothing of the clinic yet. */
  const firstSignIn = async (member: Member, options?: BrowserOptions) => {
    const page = await openDevice(options);
    testBrowsers.add(page.context());
    await signInOn(page, member);
    return page;
  };

  const memberOf = (member: Member) => {
    const { accounts, rows } = server.services;
    const account = accounts.findAccount({ email: `${member}@demo.quorvelane.test` });
    const membership = rows.find('user_organization_associations', { user_id: account?.id ?? '' })[0];
    if (!membership) throw new Error(`The ${member} works nowhere`);
    return membership;
  };

  /** Stores a row of the clinic, or deletes it for null, in nobody's name. */
  const write = (table: TableName, id: string, row: object | null) => {
    const { services } = server;
    services.store.transaction(() => applyChange(services, null, { table, id, row }));
  };

  /** Stores a new row, and gives its id. */
  const add = (table: TableName, row: object): string => {
    const id = randomUUID();
    write(table, id, row);
    return id;
  };

  /** The next one-time code that reaches an address; it may still be on its way. */
  const readCode = async (to: string): Promise<string> => {
    for (let tries = 0; tries < 200; tries++) {
      const sent = server.services.outbox.list().find((message) => message.to === to && !readMessages.has(message.id));
      if (sent?.code) {
        readMessages.add(sent.id);
        return sent.code;
      }
      await setTimeout(100);
    }
    throw new Error(`No code was sent to ${to}`);
  };

  /** The next one-time code that reaches the phone of an operator. */
  const readOperatorCode = (operator: Operator): Promise<string> => {
    const { accounts, store } = server.services;
    const account = accounts.findAccount({ email: addressOf(operator) });
    const phone = factorsOf(store).list(account?.id ?? '')[0]?.phone;
    if (!phone) throw new Error(`The ${operator} has no phone`);
    return readCode(phone);
  };

  /** Closes the devices and the server, and leaves their data. */
  const stop = async () => {
    await Promise.all(devices.map((device) => device.close()));
    proxy?.close();
    await server.stop();
  };

  return {
    server,
    /** The server's address in browsers. */
    url: origin ?? server.url,
    /** A member's row in `user_organization_associations`. The owner has two, in two clinics: this is one. */
    memberOf,
    write,
    add,
    /** Adds an appointment, and gives its id. */
    book: (patient_profile_id: string, starts_at: string, ends_at: string, more: object = {}): string => {
      const now = new Date().toISOString();
      const times = { starts_at, ends_at, created_at: now, updated_at: now };
      return add('patient_appointments', { patient_profile_id, status: 'scheduled', ...times, ...more });
    },
    /** Widens or narrows what a member's role allows; null goes back to the role. */
    setRight: (member: Member, permission: PermissionKey, effect: 'allow' | 'deny' | null) => {
      const { user_id, organization_id } = memberOf(member);
      const right = { user_id, organization_id, ...permissionOf(permission) };
      const id = server.services.rows.find('permission_overrides', right)[0]?.id ?? randomUUID();
      write('permission_overrides', id, effect && { ...right, effect });
    },
    /** The errors on the consoles of all devices, without the harmless ones. */
    faults,
    openDevice,
    cutOff,
    readCode,
    readOperatorCode,
    signInOn,
    firstSignIn,
    /** Signs an operator in on a new device, with the code to their phone. Such devices hold no clinic. */
    signInOperator: async (operator: Operator, options?: BrowserOptions): Promise<Page> => {
      const page = await openDevice(options);
      await page.goto('/auth/sign-in');
      await enterPassword(page, addressOf(operator));
      await page.getByTestId('mfa-code-input').fill(await readOperatorCode(operator));
      await page.getByTestId('verify-mfa-button').click();
      await page.getByTestId('profile-button').waitFor();
      return page;
    },
    /** Skips the first steps of somebody new, who then sees the application without a clinic. */
    passFirstSteps: async (page: Page) => {
      await page.getByTestId('onboarding-next').waitFor();
      const system = await dataSystemOf(page);
      const read = () =>
        system.evaluate(({ powersync }) =>
          powersync.get<{ id: string; onboarding_completed: number }>(
            'select id, onboarding_completed from user_preferences',
          ),
        );
      const { id } = await read();
      write('user_preferences', id, { ...server.services.rows.read('user_preferences', id), onboarding_completed: 1 });
      while ((await read()).onboarding_completed !== 1) await setTimeout(50);
      await page.goto('/');
      await page.getByTestId('profile-button').waitFor();
    },
    /** Ends all sessions, as after a long time: everybody must sign in again. */
    endSessions: () => {
      const { accounts, store } = server.services;
      for (const { id } of store.sqlite.prepare('select id from sessions').all() as { id: string }[])
        accounts.endSession(id);
      unusedDevices.clear();
    },
    /**
     * A member's device, with the clinic's data on it: a copy of a prepared one, as long as there are any. It is closed
     * after the test in which it was opened.
     */
    signIn: async (member: Member, options?: BrowserOptions) => {
      const name = [...unusedDevices].find((device) => device.startsWith(member));
      if (!name) return firstSignIn(member, options);
      unusedDevices.delete(name);
      cpSync(join(preparedDevices, name), join(dataDir, DEVICES, name), { recursive: true });
      const page = await openDevice(options, name);
      testBrowsers.add(page.context());
      await comeBackOn(page);
      return page;
    },
    openNewPhone,
    /** A member's phone, on which the application has just been installed. */
    openPhone: async (member: Member, options?: { system?: System }) => {
      const phone = await openNewPhone(options);
      await phone.press('تسجيل الدخول');
      await phone.type('email-or-phone-input', `${member}@demo.quorvelane.test`);
      await phone.type('password-input', PASSWORD);
      await phone.press('sign-in-button');
      // Patients are there first; what else belongs to the clinic follows.
      await phone.sees('مريضًا');
      await phone.leaves('initial-sync');
      return phone;
    },
    stop,
    close: async () => {
      await stop();
      rmSync(dataDir, { recursive: true, force: true });
    },
  };
};

export type Clinic = Awaited<ReturnType<typeof openClinic>>;

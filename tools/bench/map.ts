import { randomUUID } from 'node:crypto';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import type { startServer } from '../../apps/server/src/startServer.ts';
import { enterPassword, PASSWORD } from '../../e2e/support/clinic.ts';
import { openBrowser } from './openBrowser.ts';
import { measureOpening, waitForRest } from './openings.ts';
import type { Line } from './printTable.ts';
import { PATIENCE_MS } from './timeUntil.ts';

const LIMIT_MS = 2000;
const SECOND_PRESS_MS = 1000;
/** Browsers without a graphics card draw maps only if they are told to. */
const DRAWS_MAPS = ['--enable-unsafe-swiftshader'];

/** Signs in somebody without a clinic, and goes to the step that asks where their new one will be. */
const goToClinicStep = async (page: Page, email: string) => {
  const press = (name: string) => page.getByTestId(name).click();
  const goOn = async () => {
    // An earlier press would count as the second half of a double press.
    await page.waitForTimeout(SECOND_PRESS_MS);
    await press('onboarding-next');
  };
  await page.goto('/auth/sign-in');
  await enterPassword(page, email);
  await press('onboarding-start-own');
  await goOn();
  await page.getByTestId('onboarding-first-name').fill('لينا');
  await page.getByTestId('onboarding-last-name').fill('حداد');
  await press('onboarding-gender-female');
  await goOn();
  await page.getByTestId('onboarding-look').waitFor();
  await goOn();
  await page.getByTestId('clinic-location-map').waitFor();
};

/** Times the map of a new clinic's country from the press, on a device that has never shown a map. */
export const measureMap = async (server: Awaited<ReturnType<typeof startServer>>): Promise<Line> => {
  const email = `${randomUUID()}@bench.test`;
  await server.services.accounts.createAccount({ email, password: PASSWORD, confirmed: true });
  const folder = mkdtempSync(join(tmpdir(), 'quorvelane-map-'));
  const context = await openBrowser(folder, server.url, PATIENCE_MS, DRAWS_MAPS);
  try {
    const page = await context.newPage();
    await goToClinicStep(page, email);
    await waitForRest(page);
    const value = await measureOpening(page, {
      control: page.getByTestId('clinic-location-map'),
      wanted: '[data-testid=map-pin]',
    });
    return { name: 'the map of a new clinic, the first time', unit: 'ms', limit: LIMIT_MS, value };
  } finally {
    await context.close();
    rmSync(folder, { recursive: true, force: true });
  }
};

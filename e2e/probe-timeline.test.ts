/*
 * Opens the page of changes in the settings of a running server and records how it looks and how
 * long its first entries take. It goes through desktop and phone, each in light and dark, signing
 * in anew in a fresh context every time. Nothing is asserted: the results are log lines and
 * screenshots, and it fails only when a step throws or times out.
 */
import { it } from 'vitest';
import { chromium } from 'playwright-core';
import { readFileSync, existsSync } from 'node:fs';
import { DESKTOP, PHONE } from './support/clinic.ts';

const url = process.env.PROBE_URL ?? 'http://localhost:4107';
const data = process.env.PROBE_DATA ?? '/tmp/w/timeline-data';
// The fixed waits alone take 7.1 seconds a round (3000 + 1000 + 700 + 6 × 400 ms), over 28 seconds
// for the four rounds, so the test carries a long limit of its own.
it('looks', async () => {
  // Trimmed because a line break at the end of the file would otherwise be typed as part of the
  // password.
  const password = readFileSync(`${data}/demo-password`, 'utf8').trim();
  const browser = await chromium.launch({ executablePath: '/usr/bin/chromium-headless-shell' });
  for (const [name, options] of [['desktop', DESKTOP], ['phone', PHONE]] as const)
    for (const colorScheme of ['light', 'dark'] as const) {
      const state = `/tmp/w/timeline-data/state-${name}.json`;
      const context = await browser.newContext({ ...options, baseURL: url, colorScheme, locale: 'ar' });
      const page = await context.newPage();
      // Errors of the page are only logged, cut to a readable length, so they don't stop the
      // round.
      page.on('pageerror', (e) => console.log('ERR', String(e).slice(0, 300)));
      page.on('console', (m) => m.type() === 'error' && console.log('CON', m.text().slice(0, 600)));
      await page.goto('/auth/sign-in');
      await page.getByTestId('email-or-phone-input').fill('owner@demo.quorvelane.test');
      await page.getByTestId('password-input').fill(password);
      await page.getByTestId('sign-in-button').click();
      await page.getByRole('heading', { name: 'المرضى' }).waitFor({ timeout: 60000 });
      await page.waitForTimeout(3000);
      await page.getByTestId('profile-button').click();
      await page.getByRole('menuitem', { name: 'الإعدادات' }).click();
      await page.getByRole('navigation', { name: 'الإعدادات' }).getByRole('link', { name: 'التغييرات' }).waitFor();
      await page.waitForTimeout(1000);
      // The clock starts right before the click and stops at the first group, so signing in and
      // the waits above aren't counted.
      const t = Date.now();
      await page.getByRole('navigation', { name: 'الإعدادات' }).getByRole('link', { name: 'التغييرات' }).click();
      await page.getByTestId(/^audit-group-/).first().waitFor();
      console.log(name, colorScheme, 'first sentences after', Date.now() - t);
      await page.waitForTimeout(700);
      await page.screenshot({ path: `/tmp/w/shots/timeline-${name}-${colorScheme}.png` });
      for (let i = 0; i < 6; i++) {
        // The wheel scrolls whatever lies under the pointer, so the pointer is first put on the
        // list.
        await page.getByTestId(/^audit-group-/).last().hover();
        await page.mouse.wheel(0, name === 'phone' ? 600 : 500);
        await page.waitForTimeout(400);
        // Only the light rounds keep a picture of each scroll step: seven pictures for each light
        // round, one for each dark one.
        if (colorScheme === 'light') await page.screenshot({ path: `/tmp/w/shots/timeline-${name}-${colorScheme}-${i}.png` });
      }
      await context.close();
    }
  await browser.close();
}, 200_000);

import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { parse } from 'acorn';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { filesIn } from '../tools/exportApplication.mjs';
import { type Clinic, DESKTOP, enterPassword, openClinic, webRoot } from './support/clinic.ts';
import { dataSystemOf } from './support/dataSystemOf.ts';
import { makePicture } from './support/makePicture.ts';
import { openOlderBuild } from './support/olderBrowser.ts';
import { onlyInChromium } from './support/onlyInChromium.ts';

let build: ReturnType<typeof openOlderBuild>;
let clinic: Clinic;
beforeAll(async () => {
  build = openOlderBuild();
  clinic = await openClinic(undefined, build.webRoot);
});
afterAll(async () => {
  await clinic.close();
  build.close();
});

onlyInChromium('works in Chromium 109, and keeps what was not sent when the browser is updated', async () => {
  const { rows } = clinic.server.services;
  const now = new Date().toISOString();
  const { organization_id } = clinic.memberOf('doctor');
  const times = { created_at: now, updated_at: now };
  const patient = clinic.add('patient_profiles', { organization_id, first_name: 'قديم', ...times });
  const page = await clinic.firstSignIn('owner', DESKTOP);

  await page.goto(`/patients/${patient}`);
  await page.getByRole('button', { name: 'موعد جديد' }).click();
  await page
    .getByTestId(/^start-suggestion-\d/)
    .first()
    .click();
  await page.getByTestId('form-save').click();
  await page.getByTestId('appointment-form').waitFor({ state: 'detached' });

  await page.goto(`/patients/${patient}/documents`);
  const chooser = page.waitForEvent('filechooser');
  await page.getByTestId('add-first-documents').click();
  await (await chooser).setFiles(makePicture('صورة.bmp', [200, 90, 90], 600, 400));
  await expect
    .poll(() => rows.find('patient_documents', { patient_profile_id: patient }))
    .toMatchObject([{ upload_status: 'succeeded' }]);
  await expect.poll(() => rows.find('patient_appointments', { patient_profile_id: patient }).length).toBe(1);

  const system = await dataSystemOf(page);
  await system.evaluate(async ({ powersync }, patient) => {
    await powersync.disconnect();
    await powersync.execute("update patient_profiles set note = 'لم يُرسل' where id = ?", [patient]);
    localStorage.setItem('isUpdated', 'yes');
  }, patient);
  await page.reload();
  expect(await page.evaluate(() => 'union' in Set.prototype)).toBe(true);
  await page.getByText('لم يُرسل').waitFor();
  await expect.poll(() => rows.read('patient_profiles', patient)?.note).toBe('لم يُرسل');
  expect(clinic.faults).toEqual([]);
});

onlyInChromium('asks to update the browser where a newer one has stored the clinic', async () => {
  const page = await clinic.openDevice(DESKTOP);
  await page.goto('/manifest.json');
  await page.evaluate(
    async (name) => {
      const folder = await navigator.storage.getDirectory();
      const file = await (await folder.getFileHandle(name, { create: true })).createWritable();
      await file.write('stored without a journal');
      await file.close();
    },
    `quorvelane-${clinic.memberOf('doctor').user_id}.db`,
  );
  await page.goto('/auth/sign-in');
  await enterPassword(page, 'doctor@demo.quorvelane.test');
  await page.getByText('بعد تحديث المتصفّح').waitFor();
});

it('is built in the syntax of Chrome 109, with the styles that it knows', () => {
  const former = JSON.parse(readFileSync(join(webRoot, '.former.json'), 'utf8'));
  const files = [...filesIn(webRoot, /^\./)].filter((path) => !(path.slice(webRoot.length) in former));
  const faults = files.flatMap((path) => {
    const text = () => readFileSync(path, 'utf8');
    if (/\.(css|html)$/.test(path))
      return (text().match(/@scope|@starting-style|light-dark\(|unset \d|[{};]\s*&/g) ?? []).map(
        (it) => `${path}: ${it}`,
      );
    if (!/\.m?js$/.test(path)) return [];
    try {
      parse(text(), { ecmaVersion: 2022, sourceType: /_expo|sw\.js/.test(path) ? 'script' : 'module' });
      return [];
    } catch (error) {
      return [`${path}: ${error}`];
    }
  });
  expect(faults).toEqual([]);
});

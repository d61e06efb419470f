import { cpSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { expect, it, onTestFinished } from 'vitest';
import { makeRandom } from '../../apps/server/src/sampleClinics/random.ts';
import { openClinic } from '../support/clinic.ts';
import { type Disk, mountDisk } from '../support/crashes/mountDisk.ts';
import { dataSystemOf } from '../support/dataSystemOf.ts';
import { chooseSeeds } from './chooseSeeds';

/*
 * A computer whose power goes loses all that its system had not written to the disk yet. Killing a browser, as
 * `powerCuts.test.ts` does, loses none of that. So here each browser lies on a disk of its own, which can be cut off.
 * That takes root on Linux: run it by hand, once `npm test -- journeys powerCuts` has built the application.
 *
 *     CUT_POWER=1 npx vitest run --project journeys e2e/chaos/diskPowerCuts.test.ts
 */
const { CUT_POWER, PREPARED_CLINIC = '' } = process.env;
const LIMIT_MS = 600_000;

const STEPS = 20;
/** What a page has shown as saved for so long must not be lost. */
const MOMENT_MS = 300;
/** By then, a browser that was opened has stored its small values once, as in `powerCuts.test.ts`. */
const FIRST_STORING_MS = 6000;

type Person = { page: Page; disk: Disk; column: 'address' | 'note' };

/** Two people, or one whose browser was copied to a second computer while both go on being used. */
const DEVICES = ['owner-0 and receptionist-0', 'owner-0 and owner-0'];
const cases = chooseSeeds([1, 2]).flatMap((seed) => DEVICES.map((devices) => [devices, seed] as const));

it.runIf(CUT_POWER).each(cases)(
  'keeps what %s save while the power goes again and again (CHAOS_SEED=%i)',
  async (devices, seed) => {
    const random = makeRandom(seed);
    const dataDir = mkdtempSync(join(tmpdir(), 'quorvelane-power-'));
    onTestFinished(() => rmSync(dataDir, { recursive: true }));
    const disks: Disk[] = [];
    onTestFinished(() => {
      for (const disk of disks) disk.remove();
    });
    const clinic = await openClinic(dataDir);
    onTestFinished(clinic.stop);

    const { organization_id } = clinic.memberOf('receptionist');
    const patient = clinic.add('patient_profiles', { organization_id, first_name: 'زمرّدة' });
    const treatment_type_id = clinic.server.services.rows.find('treatment_types', {})[0]?.id;
    const price = { amount: 100_000, currency: 'USD', starts_at: new Date().toISOString() };
    clinic.add('treatments', { patient_profile_id: patient, treatment_type_id, ...price });

    const openPatient = async (page: Page) => {
      await page.goto(`/patients/${patient}/transactions`);
      await page.getByTestId('take-payment-button').waitFor();
      return page;
    };
    const begin = async (device: string, column: Person['column']): Promise<Person> => {
      const folder = join(dataDir, 'devices', column);
      const disk = mountDisk(folder);
      disks.push(disk);
      cpSync(join(PREPARED_CLINIC, 'devices', device), folder, { recursive: true });
      const page = await openPatient(await clinic.openDevice({}, column));
      await pause(FIRST_STORING_MS);
      disk.write();
      return { page, disk, column };
    };
    const [first = '', second = ''] = devices.split(' and ');
    const people = await Promise.all([begin(first, 'address'), begin(second, 'note')]);

    const done: string[] = [];
    /** The amounts of payments, no two of which are alike. */
    const paid: number[] = [];
    const corrected: Record<Person['column'], string | null> = { address: null, note: null };
    let saves = 0;
    const save = async ({ page, column }: Person, isPayment: boolean) => {
      const value = ++saves;
      const form = isPayment ? 'quick-payment' : 'patient-form';
      await page.getByTestId(isPayment ? 'take-payment-button' : 'patient-edit').click();
      await page.getByTestId(isPayment ? 'quick-payment-amount' : `patient-${column}`).fill(`${value}`);
      await page.getByTestId('form-save').click();
      await page.getByTestId(form).waitFor({ state: 'detached' });
      await page.waitForTimeout(MOMENT_MS);
      if (isPayment) paid.push(value);
      else corrected[column] = `${value}`;
      done.push(`${column}: ${form} ${value}`);
    };
    const losePower = async (person: Person) => {
      // One more payment may be under way.
      if (random.chance(0.3)) save({ ...person }, true).catch(() => {});
      await pause(random.whole(0, 2000));
      done.push(`— the power of the ${person.column} goes`);
      person.disk.cutPower();
      const reopen = await clinic.cutOff(person.page);
      await person.disk.comeBack();
      person.page = await openPatient(await reopen());
    };

    let isUp = true;
    for (let step = 0; step < STEPS; step++) {
      const person = random.pick(people);
      await save(person, random.chance(0.5));
      if (random.chance(0.2)) {
        await (isUp ? clinic.server.stop() : clinic.server.restart());
        isUp = !isUp;
        done.push(`— the server is ${isUp ? 'back' : 'away'}`);
      }
      if (random.chance(0.2)) person.disk.write();
      if (random.chance(0.3)) for (let cut = random.whole(1, 3); cut > 0; cut--) await losePower(person);
    }
    if (!isUp) await clinic.server.restart();

    // What one has of the other came by the server.
    for (const { page, column } of people) {
      const system = await dataSystemOf(page);
      const read = async () => {
        const { amounts, ...row } = await system.evaluate(
          ({ powersync }, patient) =>
            powersync.get<{ amounts: string }>(
              `select address, note, (select count(*) from ps_crud) as waiting,
                (select json_group_array(amount) from transactions where patient_profile_id = patients.id) as amounts
                from patient_profiles as patients where id = ?`,
              [patient],
            ),
          patient,
        );
        return { ...row, lost: paid.filter((amount) => !JSON.parse(amounts).includes(amount)) };
      };
      const message = `The device of the ${column} after\n${done.join('\n')}`;
      await expect.poll(read, { message }).toEqual({ ...corrected, waiting: 0, lost: [] });
      for (const alarm of ['server-restored', 'session-expired']) {
        expect(await page.getByTestId(alarm).count(), `${alarm}. ${message}`).toBe(0);
      }
      const integrity = await system.evaluate(({ powersync }) => powersync.getAll('pragma integrity_check'));
      expect(integrity, message).toEqual([{ integrity_check: 'ok' }]);
    }
  },
  LIMIT_MS,
);

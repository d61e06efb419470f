/*
 * Checks that no correction which a person saw as saved is lost when browsers and server die. Two
 * people edit different columns of one patient, each in a browser of their own. In each cut they
 * save, wait until the server has sent the change back, and then lose browser, server or both,
 * with chance deciding how these return. At the end of a cut both devices must have received the
 * last saved text of both columns.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { afterEach, expect } from 'vitest';
import { makeRandom } from '../../apps/server/src/sampleClinics/random.ts';
import { type Member, openClinic, webRoot } from '../support/clinic.ts';
import { killableServer } from '../support/crashes/killableServer.ts';
import { dataSystemOf } from '../support/dataSystemOf.ts';
import { onlyInChromium } from '../support/onlyInChromium.ts';
import { chooseSeeds } from './chooseSeeds';

const CUTS = 2;
/**
 * By then, a browser that was opened has stored its small values (`localStorage`) once. What it notes there afterwards
 * waits up to a minute, and is lost when it dies.
 */
const FIRST_STORING_MS = 6000;

/**
 * `page` is replaced when a browser is opened again, so it has to be read from the person anew and
 * not kept across a cut.
 */
type Person = {
  page: Page;
  column: 'address' | 'note';
  text: string;
  /** What the person saw last as saved. */
  saved: string;
};

const closing: (() => unknown)[] = [];
afterEach(async () => {
  // The last opened goes first: the server process is killed before the clinic is closed.
  for (const close of closing.splice(0).reverse()) await close();
});

onlyInChromium.each(chooseSeeds([13]))(
  'keeps all that two people correct of one patient while the power goes again and again (CHAOS_SEED=%i)',
  async (seed) => {
    const random = makeRandom(seed);
    const done: string[] = [];
    const dataDir = mkdtempSync(join(tmpdir(), 'quorvelane-power-'));
    const clinic = await openClinic(dataDir);
    closing.push(clinic.close);
    const { organization_id } = clinic.memberOf('assistant');
    const patient = clinic.add('patient_profiles', { organization_id, first_name: 'زمرّدة' });

    // From here on the server is a process that can be killed.
    await clinic.server.stop();
    // The new process takes over the port and the data folder of the stopped one, so it finds the
    // patient added above.
    const port = Number(new URL(clinic.server.url).port);
    const server = killableServer({ dataDir, port, origin: clinic.url, webRoot });
    closing.push(server.kill);
    await server.start();

    const openPatient = async (page: Page) => {
      await page.goto(`/patients/${patient}`);
      // The button shows that the patient is on the page, not merely that the page has loaded.
      await page.getByTestId('patient-edit').waitFor();
      return page;
    };
    const begin = async (member: Member, column: Person['column'], text: string): Promise<Person> => {
      const page = await openPatient(await clinic.signIn(member));
      return { page, column, text, saved: '' };
    };
    const people = await Promise.all([begin('owner', 'address', 'حلب'), begin('assistant', 'note', 'حساسية بنسلين')]);
    await pause(FIRST_STORING_MS);

    const correct = async (person: Person) => {
      const { page, column, text } = person;
      // `done` grows with each correction and each death, so no number comes twice and an older
      // text cannot pass for the newest.
      const value = `${text} ${done.length}`;
      await page.getByTestId('patient-edit').click();
      await page.getByTestId(`patient-${column}`).fill(value);
      await page.getByTestId('form-save').click();
      // The form goes away once it is saved. Only then does the text count as a promise that must
      // be kept.
      await page.getByTestId('patient-form').waitFor({ state: 'detached' });
      person.saved = value;
      done.push(value);
    };
    /** The patient as the server has sent it to a device. */
    const received = async ({ page }: Person) => {
      // Read from the operations that came down from the server, newest first. The patient table
      // would also show a change that has not left the device.
      const system = await dataSystemOf(page);
      const row = await system.evaluate(
        ({ powersync }, id) =>
          powersync.get<{ data: string }>('select data from ps_oplog where row_id = ? order by op_id desc limit 1', [
            id,
          ]),
        patient,
      );
      return JSON.parse(row.data);
    };
    const isSent = (person: Person) =>
      expect
        .poll(() => received(person), { message: `${person.column} is sent after\n${done.join('\n')}` })
        .toMatchObject({ [person.column]: person.saved });

    /** Ends a person's browser, and gives what opens it again. */
    const cutOff = async (person: Person) => {
      done.push(`— the browser of the ${person.column} dies`);
      const reopen = await clinic.cutOff(person.page);
      // Opening is left to the caller, so that it can happen while the server is dead. Until it
      // has ended, `person.page` is still the dead page.
      return async () => {
        person.page = await openPatient(await reopen());
      };
    };
    const killServer = () => {
      done.push('— the server dies');
      return server.kill();
    };

    for (let cut = 1; cut <= CUTS; cut++) {
      const [first, second] = random.some(people, 2) as [Person, Person];
      await correct(first);
      await isSent(first);
      const reopenFirst = await cutOff(first);
      await correct(second);
      await isSent(second);
      // Either the second browser dies as well, or its owner makes another correction, which
      // starts after the server's death and has to wait on the device.
      const goOn = random.chance(0.5) ? await cutOff(second) : () => correct(second);
      await killServer();
      // Started but not awaited, so that the server may come back while the browsers are still
      // opening.
      const areBack = Promise.all([reopenFirst(), goOn()]);
      // In half of the cases the browsers are back, and have stored their small values, before
      // there is a server again.
      if (random.chance(0.5)) {
        await areBack;
        await pause(FIRST_STORING_MS);
      }
      await server.start();
      if (random.chance(0.5)) {
        // The server dies again within two seconds of its start, perhaps while the devices are
        // still catching up.
        await pause(random.whole(0, 2000));
        await killServer();
        await server.start();
      }
      // Has to end before the comparison: it replaces `page`, and the second person may still be
      // saving.
      await areBack;

      // Both columns together. If the address comes first and the other browser lives on, the
      // first cut expects address number 0 and note number 4.
      const saved = Object.fromEntries(people.map((person) => [person.column, person.saved]));
      for (const person of people) {
        const message = `The device of the ${person.column} after\n${done.join('\n')}`;
        await expect.poll(() => received(person), { message }).toMatchObject(saved);
        // The server came back with its own data, so a device must neither take it for a restored
        // one nor sign its user out.
        for (const alarm of ['server-restored', 'session-expired']) {
          expect(await person.page.getByTestId(alarm).count(), `${alarm}. ${message}`).toBe(0);
        }
      }
    }
    expect(clinic.faults).toEqual([]);
  },
);

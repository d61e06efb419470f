/*
 * Runs real client databases against one shared test server and checks that they settle on the
 * same rows after edits that clash, arrive late or are refused. The tests write local SQL and then
 * poll, because upload and download go on in the background. Changes that the server refuses
 * gather in a list kept for each device, which the tests compare with what its user should be
 * told. Where the order of arrival matters, one device is disconnected, the other's queue is left
 * to drain, and then the first connects again.
 */
import { randomUUID } from 'node:crypto';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { column, PowerSyncDatabase, Schema, Table, UpdateType } from '@powersync/node';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import type { RefusedChanges } from '@quorvelane/domain/upload';
import { afterAll, expect, it, vi } from 'vitest';
import { banClinic, banUser, unbanClinic, unbanUser } from '../operators/bans.ts';
import { startTestServer, type TestMember } from '../test/startTestServer.ts';

/**
 * The id column is implicit and comes first, so the inserts below without a column list depend on
 * the order of columns here. With trackPrevious the client also queues the old values, which go
 * out as `previous`: the server needs them to tell what a device knew when it saved.
 */
const schema = new Schema({
  patient_profiles: new Table({
    organization_id: column.text,
    first_name: column.text,
    gender: column.text,
    updated_at: column.text,
  }),
  organizations: new Table({ banned_at: column.text }),
  user_bans: new Table({ user_id: column.text }),
  organization_preferences: new Table({
    organization_id: column.text,
    hour_cycle: column.text,
    numbering_system: column.text,
    reminders_enabled: column.integer,
  }),
  treatments: new Table({ patient_profile_id: column.text }),
  treatment_tooth_associations: new Table({ treatment_id: column.text, tooth_id: column.text }),
  form_templates: new Table({ organization_id: column.text, name: column.text, updated_at: column.text }),
  form_template_versions: new Table({
    form_template_id: column.text,
    questionnaire_json: column.text,
    created_at: column.text,
  }),
  filled_forms: new Table(
    { patient_profile_id: column.text, response_json: column.text, status: column.text },
    { trackPrevious: { columns: ['response_json'] } },
  ),
  organization_work_schedules: new Table(
    { organization_id: column.text, day_of_week: column.text, starts_at: column.text, ends_at: column.text },
    { trackPrevious: true },
  ),
});

const server = await startTestServer();
const folder = mkdtempSync(join(tmpdir(), 'devices-'));
/**
 * Filled by openDevice, so that databases are closed even when a test fails halfway.
 */
const devices: PowerSyncDatabase[] = [];
// The devices close first, while the server still answers, and the folder goes last, when no
// database has a file open in it.
afterAll(async () => {
  await Promise.all(devices.map((device) => device.close()));
  await server.stop();
  rmSync(folder, { recursive: true });
});

const operations = { [UpdateType.PUT]: 'insert', [UpdateType.PATCH]: 'update', [UpdateType.DELETE]: 'delete' } as const;

/** The stock client, with its queue sent as it comes out. */
const openDevice = async ({ api }: TestMember) => {
  // The same array is handed to the test and filled by later uploads, so a test sees refusals that
  // come in after the device was opened.
  const refused: RefusedChanges[] = [];
  // A random file name keeps two devices of one member apart: they share an account, but neither
  // rows nor queue.
  const device = new PowerSyncDatabase({
    schema,
    logger: { log: () => {} },
    database: { dbFilename: `${randomUUID()}.db`, dbLocation: folder },
  });
  devices.push(device);
  const uploadData = async () => {
    // Takes the oldest local transaction until the queue is empty. One writeTransaction thus
    // reaches the server as one unit, while two separate execute calls are judged separately.
    for (let next = await device.getNextCrudTransaction(); next; next = await device.getNextCrudTransaction()) {
      // For an update, opData holds just the columns whose values changed. The clientId is the
      // entry's number in this device's queue, by which a refusal points back to its change.
      const changes = next.crud.map(({ op, table, id, opData, previousValues, clientId }) => ({
        operation: operations[op],
        table_name: table,
        id,
        row_id: id,
        value: opData,
        previous: previousValues,
        client_change_id: clientId,
      }));
      const transaction = { id: next.transactionId ?? null, client_db_id: await device.getClientId(), changes };
      // Refusals are part of a successful answer, so a refused change also leaves the queue and
      // doesn't block those behind it. If the call itself throws, complete() isn't reached and the
      // client tries the same transaction again later.
      refused.push(...(await api.sync.upload.mutate({ transactions: [transaction] })).result.refused);
      await next.complete();
    }
  };
  // When ordinary credentials are denied, those for the banned are requested instead. Without them
  // a banned device couldn't sync at all and would never learn of its ban.
  const fetchCredentials = async () => ({
    endpoint: server.url,
    ...(await api.powersync.credentials.mutate().catch(() => api.powersync.bannedCredentials.mutate())),
  });
  // Also returned to the tests, which use it to come back after disconnect(). The short delays
  // keep retries and uploads well within the time that the polls wait.
  const connect = () =>
    device.connect({ fetchCredentials, uploadData }, { retryDelayMs: 100, crudUploadThrottleMs: 10 });
  // Not awaited, because what counts is the first complete sync on the next line: after it the
  // local tables hold what the server had for this member.
  void connect();
  await device.waitForFirstSync();
  return { device, refused, connect };
};

it("gives a device the server's row back for a change that was refused, corrected or folded into another", async () => {
  const { members, organizationId } = await server.makeClinic({ rana: ['owner'] });
  const phone = await openDevice(members.rana);
  const tablet = await openDevice(members.rana);
  const patients = (device: PowerSyncDatabase) => device.getAll('select first_name, gender from patient_profiles');

  // The tablet must have this row before it goes on, as its updates have no where clause and would
  // change nothing in an empty table.
  await phone.device.execute('insert into patient_profiles (id, organization_id, first_name) values (uuid(), ?, ?)', [
    organizationId,
    'ليان',
  ]);
  await vi.waitFor(async () => expect(await patients(tablet.device)).toEqual([{ first_name: 'ليان', gender: null }]));

  // Two calls make two transactions, so the refusal of the gender doesn't take the new name with
  // it.
  await tablet.device.execute("update patient_profiles set gender = 'unknown'");
  await tablet.device.execute("update patient_profiles set first_name = 'ليان محمد'");
  await vi.waitFor(async () => {
    for (const { device } of [phone, tablet]) {
      expect(await patients(device)).toEqual([{ first_name: 'ليان محمد', gender: null }]);
    }
  });
  // The bad gender was the first change in the tablet's queue, hence the 1. The new name, its
  // second, isn't listed.
  expect(tablet.refused).toMatchObject([{ code: 'bad_value', client_change_ids: [1] }]);

  // A time far in the future is corrected rather than refused. The tablet shows 2999 until the
  // server's row replaces it, so the poll passes once the correction has come back.
  await tablet.device.execute("update patient_profiles set updated_at = '2999-01-01T00:00:00.000Z'");
  await vi.waitFor(async () => {
    for (const { device } of [phone, tablet]) {
      const { updated_at } = await device.get<{ updated_at: string }>('select updated_at from patient_profiles');
      expect(Date.parse(updated_at)).toBeLessThan(Date.now() + MINUTE_MS);
    }
  });

  // A column name can't be bound as a parameter, so it is put into the SQL text; the callers pass
  // fixed names. Each call makes a row with an id of its own.
  const choose = (device: PowerSyncDatabase, name: string, value: string | number) =>
    device.execute(`insert into organization_preferences (id, organization_id, ${name}) values (uuid(), ?, ?)`, [
      organizationId,
      value,
    ]);
  // Three rows with three ids for one clinic, of which the server makes a single row with all
  // three values.
  await Promise.all([
    choose(phone.device, 'hour_cycle', 'h24'),
    choose(tablet.device, 'numbering_system', 'latn'),
    choose(tablet.device, 'reminders_enabled', 1),
  ]);
  // The rows that were folded away must also vanish from the devices that made them, otherwise a
  // device would show more than one.
  await vi.waitFor(async () => {
    for (const { device } of [phone, tablet]) {
      expect(
        await device.getAll('select hour_cycle, numbering_system, reminders_enabled from organization_preferences'),
      ).toEqual([{ hour_cycle: 'h24', numbering_system: 'latn', reminders_enabled: 1 }]);
    }
  });
});

it('shows a tooth once that two devices added, and lets either of them take it away', async () => {
  const { members, organizationId } = await server.makeClinic({ rana: ['owner'] });
  const [phone, tablet] = [await openDevice(members.rana), await openDevice(members.rana)];
  // Hides the outer list of the same name: here it is just the two of this test, phone first.
  const devices = [phone.device, tablet.device];
  const [patient, treatment] = [randomUUID(), randomUUID()];
  // The treatment refers to the patient, so both go up in one transaction, patient first.
  await phone.device.writeTransaction(async (write) => {
    await write.execute('insert into patient_profiles (id, organization_id) values (?, ?)', [patient, organizationId]);
    await write.execute('insert into treatments (id, patient_profile_id) values (?, ?)', [treatment, patient]);
  });
  // Once the tablet has the treatment, the server has it too, and an association from either
  // device can refer to it.
  await vi.waitFor(async () => expect(await tablet.device.getAll('select id from treatments')).toHaveLength(1));

  const teeth = () =>
    Promise.all(devices.map((device) => device.getAll('select id, tooth_id from treatment_tooth_associations')));
  // The same tooth under two different ids, so the server has to recognise the duplicate by
  // treatment and tooth, not by id.
  const added = [randomUUID(), randomUUID()];
  await Promise.all(
    devices.map((device, index) =>
      device.execute('insert into treatment_tooth_associations (id, treatment_id, tooth_id) values (?, ?, ?)', [
        added[index],
        treatment,
        'Tooth37',
      ]),
    ),
  );
  await vi.waitFor(async () => {
    const [onPhone, onTablet] = await teeth();
    // Either id may survive, depending on whose upload came first; what matters is that both
    // devices end up with the same one.
    expect(onPhone).toEqual([{ id: expect.any(String), tooth_id: 'Tooth37' }]);
    expect(onTablet).toEqual(onPhone);
  });
  // The surviving row may be the one that the phone added, and the tablet can delete it all the
  // same.
  await tablet.device.execute('delete from treatment_tooth_associations');
  await vi.waitFor(async () => expect(await teeth()).toEqual([[], []]));
  // Folding a duplicate into another row isn't reported as a refusal.
  expect([...phone.refused, ...tablet.refused]).toEqual([]);
});

it('leaves one of two weeks that were saved apart on all devices, and tells whoever did not know the other', async () => {
  const { members, organizationId } = await server.makeClinic({ rana: ['owner'], sami: ['admin'] });
  const [phone, tablet] = [await openDevice(members.rana), await openDevice(members.sami)];
  // Each period becomes one string, and sorting makes the comparison independent of ids and of the
  // order in which rows arrived.
  const hours = ({ device }: typeof phone) =>
    device.getAll<{ hours: string }>(
      "select day_of_week || ' ' || starts_at || ' ' || ends_at as hours from organization_work_schedules order by 1",
    );
  // Both devices use these ids by position, so weeks saved apart also clash on the same rows. A
  // week here can have two periods at most.
  const ids = [randomUUID(), randomUUID()];
  const save = ({ device }: typeof phone, ...week: string[]) =>
    device.writeTransaction(async (write) => {
      // A week is saved whole: the old rows go and the new ones come in one transaction. The
      // queued deletions carry the old values, which show which week the device believed it was
      // replacing.
      await write.execute('delete from organization_work_schedules');
      for (const [index, period] of week.entries()) {
        await write.execute('insert into organization_work_schedules values (?, ?, ?, ?, ?)', [
          ids[index],
          organizationId,
          ...period.split(' '),
        ]);
      }
    });
  const expectEverywhere = (...week: string[]) =>
    vi.waitFor(async () => {
      for (const one of [phone, tablet]) expect((await hours(one)).map((row) => row.hours)).toEqual(week);
    });

  await save(phone, 'saturday 09:00:00 17:00:00');
  await expectEverywhere('saturday 09:00:00 17:00:00');
  // From here the tablet knows only Saturday 9 to 17. It saves Friday over that, while the phone
  // splits Saturday into 8 to 12 and 16 to 20.
  await tablet.device.disconnect();
  await save(tablet, 'friday 10:00:00 12:00:00');
  await save(phone, 'saturday 08:00:00 12:00:00', 'saturday 16:00:00 20:00:00');
  // An empty queue means that the server has answered the phone's upload, so the tablet's week is
  // certain to arrive second.
  await vi.waitFor(async () => expect(await phone.device.getNextCrudTransaction()).toBeNull());
  await tablet.connect();
  await expectEverywhere('friday 10:00:00 12:00:00');
  // Friday wins as the later upload, but it replaced a Saturday that the tablet had never seen, so
  // its user is told which day was lost.
  expect(tablet.refused).toMatchObject([{ code: 'replaced', message: expect.stringContaining('السبت') }]);

  // By now the phone has received Friday. It replaces a week that it knew, so there is nothing to
  // tell.
  await save(phone, 'monday 10:00:00 12:00:00');
  await expectEverywhere('monday 10:00:00 12:00:00');
  expect(phone.refused).toEqual([]);
});

// `saved` is the tablet's time in minutes from now, against the phone's -3 and -1. At -2 the
// tablet's save is older than the phone's last one although it is uploaded after it; at 0 it is
// the newest. In the second case the tablet saves the name that it already had, so its queued
// update has no name in it, and that name must still win.
it.each([
  { save: 'is the first, and sent last', saved: -2, name: 'استجواب الأطفال' },
  { save: 'is the last, and keeps the name', saved: 0, name: 'استجواب' },
])(
  'shows everywhere what was saved last of a template that two devices corrected, when one save $save',
  async ({ saved, name }) => {
    const { members, organizationId } = await server.makeClinic({ rana: ['owner'] });
    const [phone, tablet] = [await openDevice(members.rana), await openDevice(members.rana)];
    const template = randomUUID();
    const save = ({ device }: typeof phone, title: string, minutes: number) =>
      device.writeTransaction(async (write) => {
        // The template and its new version get the same time, so that both can be ranked by when
        // they were saved rather than when they arrived.
        const at = new Date(Date.now() + minutes * MINUTE_MS).toISOString();
        await write.execute('update form_templates set name = ?, updated_at = ? where id = ?', [title, at, template]);
        await write.execute('insert into form_template_versions values (uuid(), ?, ?, ?)', [
          template,
          JSON.stringify({ title }),
          at,
        ]);
      });
    const shown = async ({ device }: typeof phone) => {
      // With max() in the query, SQLite takes the plain columns from the row that has the maximum,
      // so `newest` is the title of the latest version, while count(*) covers all of them.
      const [row] = await device.getAll<{ name: string; newest: string; versions: number }>(`
      select name, json_extract(questionnaire_json, '$.title') as newest, count(*) as versions, max(created_at)
      from form_templates join form_template_versions on form_template_id = form_templates.id
    `);
      return row && [row.name, row.newest, row.versions];
    };
    const expectEverywhere = (title: string, versions: number) =>
      vi.waitFor(async () => {
        // The title is expected twice: the template's name and its newest version must come from
        // the same save.
        for (const one of [phone, tablet]) expect(await shown(one)).toEqual([title, title, versions]);
      });

    await phone.device.execute('insert into form_templates (id, organization_id) values (?, ?)', [
      template,
      organizationId,
    ]);
    await save(phone, 'استجواب', -3);
    await expectEverywhere('استجواب', 1);
    await tablet.device.disconnect();
    await save(tablet, name, saved);
    await save(phone, 'استجواب البالغين', -1);
    await vi.waitFor(async () => expect(await phone.device.getNextCrudTransaction()).toBeNull());
    await tablet.connect();
    // -2 is before the phone's -1, so the phone's title stays; 0 is after it, so the tablet's
    // does. The count is 3 either way, as the version that lost is kept.
    await expectEverywhere(saved < -1 ? 'استجواب البالغين' : name, 3);
    expect([...phone.refused, ...tablet.refused]).toEqual([]);
  },
);

it('keeps what two devices answered in the same form, the later upload where both answered a question', async () => {
  const { members, organizationId } = await server.makeClinic({ rana: ['owner'] });
  const [desk, tablet] = [await openDevice(members.rana), await openDevice(members.rana)];
  const [patient, form] = [randomUUID(), randomUUID()];
  type Answers = { allergy?: string; medicine?: string; complaint?: string };
  // Two questions sit inside a group and one beside it, so answers have to be merged at both
  // depths. A question without an answer keeps its linkId and has no `answer` key.
  const responseOf = (answers: Answers, status = 'completed') => {
    const ask = (linkId: keyof Answers) => ({
      linkId,
      ...(answers[linkId] && { answer: [{ valueString: answers[linkId] }] }),
    });
    const item = [{ linkId: 'health', item: [ask('allergy'), ask('medicine')] }, ask('complaint')];
    return JSON.stringify({ status, item });
  };
  const save = ({ device }: typeof desk, answers: Answers) =>
    device.execute("update filled_forms set response_json = ?, status = 'completed'", [responseOf(answers)]);
  const expectEverywhere = (answers: Answers) =>
    vi.waitFor(async () => {
      for (const { device } of [desk, tablet]) {
        const shown = await device.getAll('select response_json, status from filled_forms');
        // Compared as text, so a merge must also keep the order of keys and questions.
        expect(shown).toEqual([{ response_json: responseOf(answers), status: 'completed' }]);
      }
    });

  await desk.device.execute('insert into patient_profiles (id, organization_id) values (?, ?)', [
    patient,
    organizationId,
  ]);
  await vi.waitFor(async () => expect(await tablet.device.getAll('select id from patient_profiles')).toHaveLength(1));
  await tablet.device.disconnect();
  // Form and answers are made offline and go up as three transactions, in the order in which they
  // were saved.
  await tablet.device.execute("insert into filled_forms values (?, ?, ?, 'in_progress')", [
    form,
    patient,
    responseOf({}, 'in-progress'),
  ]);
  await save(tablet, { complaint: 'ألم' });
  await save(tablet, { complaint: 'ألم', medicine: 'أسبرين' });
  await tablet.connect();
  await expectEverywhere({ complaint: 'ألم', medicine: 'أسبرين' });

  // Both start from complaint and medicine. The tablet adds the allergy and then changes the
  // complaint; the desk changes the complaint and drops the medicine, and is uploaded first.
  await tablet.device.disconnect();
  await save(tablet, { complaint: 'ألم', medicine: 'أسبرين', allergy: 'بنسلين' });
  await save(tablet, { complaint: 'تورّم', medicine: 'أسبرين', allergy: 'بنسلين' });
  await save(desk, { complaint: 'نزف' });
  await vi.waitFor(async () => expect(await desk.device.getNextCrudTransaction()).toBeNull());
  await tablet.connect();
  // The complaint is the tablet's, as the later upload. The allergy is its own addition. The
  // medicine stays away: the tablet sent it along unchanged, which doesn't undo its removal at the
  // desk.
  await expectEverywhere({ complaint: 'تورّم', allergy: 'بنسلين' });
  expect([...desk.refused, ...tablet.refused]).toEqual([]);
});

const decision = { actorId: randomUUID(), reason: 'other', note: 'خطأ' } as const;
/**
 * Both kinds take clinic and user in the same order, so the test can call either alike. `sign` is
 * a query that returns a row on a device while it shows that ban.
 */
const banOf = {
  clinic: {
    ban: (clinic: string) => banClinic(server.services, clinic, decision),
    lift: (clinic: string) => unbanClinic(server.services, clinic, decision),
    sign: 'select 1 from organizations where banned_at is not null',
  },
  user: {
    ban: (_: string, user: string) => banUser(server.services, user, decision),
    lift: (_: string, user: string) => unbanUser(server.services, user, decision),
    sign: 'select 1 from user_bans where user_id is not null',
  },
};

it.each(['clinic', 'user'] as const)(
  'a device that comes back from a morning without a network to a banned %s has all of it when the ban is lifted',
  async (banned) => {
    const { ban, lift, sign } = banOf[banned];
    const { members, organizationId } = await server.makeClinic({ rana: ['owner'], sami: ['doctor'] });
    const phone = await openDevice(members.rana);
    const colleague = await openDevice(members.sami);
    const add = (name: string) =>
      phone.device.execute('insert into patient_profiles (id, organization_id, first_name) values (uuid(), ?, ?)', [
        organizationId,
        name,
      ]);
    const patients = async ({ device }: typeof phone) =>
      (await device.getAll<{ first_name: string }>('select first_name from patient_profiles order by 1')).map(
        ({ first_name }) => first_name,
      );
    // `told` is by default the sign of the ban under test, but another can be passed, as for the
    // colleague below.
    const shows = ({ device }: typeof phone, count: number, told = sign) =>
      expect.poll(() => device.getAll(told), { interval: 20 }).toHaveLength(count);
    await add('أمس');
    await vi.waitFor(async () => expect(await patients(colleague)).toEqual(['أمس']));

    await phone.device.disconnect();
    // These two wait in the phone's queue throughout the ban.
    await add('ليان');
    await add('كريم');
    ban(organizationId, members.rana.userId);
    // The clinic's sign is expected in both cases: a ban on its owner reaches the clinic too, and
    // so the colleague.
    await shows(colleague, 1, banOf.clinic.sign);
    expect(await patients(colleague)).toEqual([]);
    void phone.connect();
    // The lift has to wait for this, or the phone might never meet the ban with its queue still
    // full.
    await shows(phone, 1);

    lift(organizationId, members.rana.userId);
    for (const device of [phone, colleague]) {
      // Yesterday's patient has to come back and the two queued ones have to arrive, on both
      // devices. That takes a new sync after the lift, hence the longer wait.
      await vi.waitFor(async () => expect(await patients(device)).toEqual(['أمس', 'كريم', 'ليان']), 5000);
      await shows(device, 0);
    }
    // The queued changes were held back during the ban, not refused, so none was lost.
    expect(phone.refused).toEqual([]);
  },
  15_000,
);

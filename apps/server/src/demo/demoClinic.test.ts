/*
 * Seeds the demonstration clinic into a new database at two fixed moments, then checks the result
 * through rows, SQL and simulated devices. For each moment the tests share one set of services and
 * run in order, so what one test changes is there for the next. Many seed again to prove that a
 * second run adds nothing and keeps what people changed in between. The last test, at the first
 * moment only, clones the clinic, compares both, and removes the copy without a trace.
 */
import { randomUUID } from 'node:crypto';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DAY_MS } from '@quorvelane/domain/durations';
import { describe as describeTable, type StoredRow, syncedTableNames, type TableName } from '@quorvelane/domain/tables';
import { type StoredValue, toStored } from '@quorvelane/domain/upload';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { countRows } from '../backups/countRows.ts';
import { type CloneInput, cloneWork } from '../clone/cloneWork.ts';
import { makeDisguise } from '../clone/makeDisguise.ts';
import { conversationsOf } from '../helpdesk/conversations.ts';
import { setPlatformRoles } from '../operators/platformGrants.ts';
import { reminderLog } from '../reminders/reminderLog.ts';
import { resolveRights } from '../rights/resolveRights.ts';
import { neededPermissions } from '../rights/writeRights.ts';
import { makeServices, type Services } from '../services.ts';
import type { AnyRow } from '../store/anyRow.ts';
import { clinicOf, type ReadRow } from '../store/clinicOf.ts';
import { isConvertedAmount } from '../sync/otherCurrencyAmounts.ts';
import { findLeaks } from '../test/compareCopy.ts';
import { makeDevice, type Write } from '../test/makeDevice.ts';
import { DEMO_CLINIC, SECOND_CLINIC, seedDemoClinic } from './demoClinic.ts';
import { demoSignIns } from './memberPasswords.ts';
import { demoEmails } from './team.ts';

/**
 * Clean-up steps of all databases opened here, also of those that a test opens halfway. They run
 * once, after the last test of the file.
 */
const opened: (() => void)[] = [];
const openServices = (): Services => {
  const folder = mkdtempSync(join(tmpdir(), 'quorvelane-demo-'));
  const services = makeServices(folder, () => 'http://localhost');
  opened.push(() => {
    // Close first: the folder holds the database, and some systems refuse to delete a file that is
    // still open.
    services.store.close();
    rmSync(folder, { recursive: true });
  });
  return services;
};
afterAll(() => {
  for (const close of opened) close();
});

/** Tables without rows: nobody has to see any in a demonstration, or a screen writes one before it reads it. */
const EMPTY_TABLES: readonly TableName[] = [
  'ai_suggestion_runs',
  'alert_translations',
  // Their history stays on the server.
  'patient_appointment_reminder_sends',
  'system_alerts',
  'treatment_discounts',
  'user_bans',
];

// Noon on a working day, and early on the weekly day of rest.
describe.each(['2026-12-23T09:30:00.000Z', '2027-03-05T03:10:00.000Z'])(
  'the demonstration clinic at %s',
  async (now) => {
    // Vitest awaits an async describe body while it collects the tests, so the clinic is seeded
    // and its rows are read before the first test starts.
    const services = openServices();
    const { store, rows, accounts } = services;
    // Every later seeding takes these options too, so it happens at the same moment as the first,
    // and differences can't come from the clock.
    const options = { password: 'first-password', now: new Date(now) };
    // The server stamps some rows itself.
    vi.setSystemTime(now);
    await seedDemoClinic(services, options);
    // The real clock has to be back before the next moment's describe body runs. The hooks below
    // set the time again for the tests themselves, which start only after both bodies are done.
    vi.useRealTimers();
    beforeAll(() => void vi.setSystemTime(now));
    afterAll(() => void vi.useRealTimers());

    // The cell type is both string and number, so that a test can use a value as either without a
    // cast. It says nothing about what SQLite really returns.
    const query = (sql: string, ...values: string[]) =>
      store.sqlite.prepare(sql).all(...values) as Record<string, string & number>[];
    // A snapshot from right after the first seeding. Rows that later tests write or change don't
    // show up here.
    const allRows = syncedTableNames.flatMap((table) =>
      (rows.find(table, {}) as unknown as AnyRow[]).map((row) => ({ table, row })),
    );

    it('has something to show in every table that a screen reads', () => {
      const filled = new Set(allRows.map(({ table }) => table));
      // Works in both directions: a new table without rows fails, and so does a listed table that
      // has got some. The left side is sorted, so `EMPTY_TABLES` has to stay in alphabetical
      // order.
      expect(syncedTableNames.filter((table) => !filled.has(table)).sort()).toEqual(EMPTY_TABLES);
    });

    it('holds only values that a column takes, and names only rows of the same clinic', () => {
      const faults = allRows.flatMap(({ table, row }) => {
        const clinic = clinicOf(rows.read as ReadRow, table, row);
        return Object.entries(describeTable(table).columns).flatMap(([name, column]) => {
          const value = row[name] as StoredValue;
          // A value is fit for its column if turning it into its stored form gives back the very
          // same value.
          if (toStored(column, value) !== value) return [`${table}.${name} can't be ${value}`];
          // `column.to` names the table that a column points into. Columns that point nowhere, and
          // empty references, have nothing more to check.
          if (!column.to || value === null) return [];
          const named = rows.read(column.to as TableName, String(value)) as AnyRow | undefined;
          if (!named) return [`${table}.${name} names nothing`];
          const other = clinicOf(rows.read as ReadRow, column.to as TableName, named);
          // Rows without a clinic may name, and be named by, rows of any clinic. Only two
          // different clinics make a fault.
          return clinic && other && other !== clinic ? [`${table}.${name} names a row of another clinic`] : [];
        });
      });
      expect(faults).toEqual([]);
    });

    // Replays the seeded rows into an empty database as if the owner's device had sent them. Rows
    // that no device may write are put there directly first, and the rest has to pass the checks
    // of an ordinary upload.
    it('could have been written by the owner on a device', () => {
      const owner = accounts.findAccount({ email: demoEmails[0] ?? '' })?.id ?? '';
      const fresh = openServices();
      const memberOf = (clinic: string | null) =>
        rows.find('user_organization_associations', { user_id: owner, organization_id: clinic })[0]?.id ?? '';
      const isWrittenByServer = ({ table, row }: { table: TableName; row: AnyRow }) => {
        const memberId = memberOf(clinicOf(rows.read as ReadRow, table, row));
        const viewer = { userId: owner, memberId, roles: ['owner'] };
        // Each row is judged as an insert, not as a change to a row that exists.
        const context = { viewer, read: rows.read, find: rows.find, isNew: () => true };
        const isShared = 'organization_id' in row && row.organization_id === null && table !== 'files';
        // Two kinds of rows count as the server's: those with an empty `organization_id`, except
        // files, and those for which `neededPermissions` gives nothing that a person could hold.
        return isShared || !neededPermissions({ table, after: row as StoredRow<TableName> }, context);
      };
      const own = allRows.filter(({ table, row }) => !isConvertedAmount(rows, table, row));
      const byServer = new Set(own.filter(isWrittenByServer));
      // Has to come before the upload: the owner's rights are worked out from rows written here,
      // and without them the device's rows would be judged as a stranger's.
      fresh.store.transaction(() => {
        for (const { table, row } of byServer) fresh.rows.write(table, row as never);
        for (const clinic of [DEMO_CLINIC, SECOND_CLINIC]) resolveRights(fresh.rows, owner, clinic);
      });

      const writes = own
        .filter((entry) => !byServer.has(entry))
        .map(({ table, row: { id, ...values } }): Write => ['insert', table, id, values]);
      // `send` returns what was refused, so an empty list means that everything was taken. Three
      // entries are enough to see what went wrong without flooding the output.
      expect(
        makeDevice(() => fresh, owner)
          .send(...writes)
          .slice(0, 3),
      ).toEqual([]);
    });

    it('tells nothing of the future, and books nobody twice', () => {
      // Times are ISO text in UTC, which sorts like the time itself, so comparing strings is
      // enough. A missing value becomes an empty string, which is never later than `now`.
      const written = ['created_at', 'updated_at', 'paid_at', 'completed_at', 'canceled_at', 'finalized_at'];
      const early = allRows.filter(({ row }) => written.some((column) => String(row[column] ?? '') > now));
      expect(early).toEqual([]);
      for (const column of ['assigned_organization_member_id', 'assigned_chair_id', 'patient_profile_id']) {
        // Two visits clash if each starts before the other ends, so one that ends at 10:00 and one
        // that starts at 10:00 don't. `a.id < b.id` reports a pair once and never a visit with
        // itself. Empty columns join nothing, and the status isn't looked at, so canceled visits
        // count as well.
        const clashes = query(`
        select a.id from patient_appointments a join patient_appointments b on a.${column} = b.${column}
        where a.id < b.id and a.starts_at < b.ends_at and b.starts_at < a.ends_at`);
        // The column stands on both sides only so that a failure tells which one clashed.
        expect([column, clashes]).toEqual([column, []]);
      }
    });

    /** What a payment counts in a currency: its own amount, or the one written beside it. */
    const amountIn = (currency: string) => `case when t.currency = ${currency} then t.amount else
    (select amount from transaction_other_currency_amounts where transaction_id = t.id and currency = ${currency}) end`;
    // Kinds of payment that take money out of a wallet. The query below adds all others, so a new
    // kind that takes money out has to be listed here.
    const spending = `('paid_by_organization_as_expense', 'paid_by_organization_to_organization_member',
    'deducted_from_organization_capital', 'transferred_out_of_wallet')`;
    // The currency in which a payment counts for the wallet: the preferred one if there is one,
    // otherwise the payment's own.
    const paidIn = 'coalesce(t.preferred_display_currency, t.currency)';

    it('never takes more out of a wallet, or of a patient’s credit, than there is', () => {
      // A running balance for each wallet and currency. Ordering by day alone gives all payments
      // of a day the same sum, so their order within it doesn't matter: 80 out in the morning and
      // 100 in at noon give 20 for both rows. Credit applied to a treatment is left out, since it
      // was counted when the patient paid it in. The hundredth allows for rounding.
      const overdrawn = query(`
      select * from (
        select paid_at, wallet_id, ${paidIn} as currency, sum(${amountIn(paidIn)} * iif(kind in ${spending}, -1, 1))
          over (partition by organization_id, wallet_id, ${paidIn} order by substr(paid_at, 1, 10)) as balance
        from transactions t where paid_at is not null and kind <> 'patient_credit_applied_to_treatment'
      ) where balance < -0.01`);
      expect(overdrawn).toEqual([]);
      // Credit paid in less credit used, for each patient and currency over the whole time. Unlike
      // the wallet query it sees only the final sum, not a day in between on which too much was
      // used.
      const spent = query(`
      select patient_profile_id, ${paidIn} as currency, sum(iif(kind = 'paid_by_patient_as_credit', 1, -1) *
        ${amountIn(paidIn)}) as credit from transactions t
      where kind in ('paid_by_patient_as_credit', 'patient_credit_applied_to_treatment') group by 1, 2`);
      expect(spent.filter(({ credit = 0 }) => credit < -0.01)).toEqual([]);
      expect(spent.filter(({ credit = 0 }) => credit > 0).length).toBeGreaterThan(3);
    });

    it('has patients who paid, who owe and who paid too much, and money in every form', () => {
      const count = (sql: string) => query(`select count(*) as n from ${sql}`)[0]?.n ?? 0;
      // Everything paid for treatment `x`, converted to that treatment's currency. Payments that
      // are only due have no `paid_at` and don't count.
      const paid = `(select sum(${amountIn('x.currency')}) from transactions t where treatment_id = x.id
      and paid_at is not null and kind in ('paid_by_patient_to_organization', 'patient_credit_applied_to_treatment'))`;
      // `rest` is what is still owed for a finished treatment. For a price of 100, payments of 40
      // leave 60, which is a part paid; no payment leaves 100, the whole amount; payments of 110
      // leave -10, which is too much.
      const treatments = `(select x.amount - coalesce(${paid}, 0) as rest, x.amount from treatments x where ends_at is not null)`;
      expect(count(`${treatments} where abs(rest) < 0.01`)).toBeGreaterThan(400);
      expect(count(`${treatments} where rest > 0.01 and rest < amount`)).toBeGreaterThan(5);
      expect(count(`${treatments} where rest = amount`)).toBeGreaterThan(5);
      expect(count(`${treatments} where rest < -0.01`)).toBeGreaterThan(0);

      const overpaidWork = `lab_work_items i where amount < (select sum(amount) from transactions where lab_work_item_id = i.id)`;
      expect(count(overpaidWork)).toBeGreaterThan(0);
      // Exact numbers on purpose, here and for the kinds below: a status or kind that drops out of
      // the demonstration, or a new one that enters it, has to be noticed.
      expect(query('select distinct status from lab_work_items')).toHaveLength(5);
      expect(count('transactions where paid_at is null and due_at is not null')).toBeGreaterThan(5);
      expect(query('select distinct kind from transactions')).toHaveLength(9);
      expect(query('select distinct kind from payment_groups')).toHaveLength(6);
      expect(query('select distinct currency from transactions').map(({ currency }) => currency)).toEqual(
        expect.arrayContaining(['USD', 'SYP', 'SYP_adjusted2026']),
      );
      // The payout with the most transactions comes first, since one payment to a doctor can cover
      // many treatments.
      const [payout] = query(`select payment_group_id, count(*) as n from transactions
      where kind = 'paid_by_organization_to_organization_member' group by 1 order by n desc`);
      expect(payout?.n).toBeGreaterThan(70);
      // Compares the currencies in which payments count, not those in which they were written, so
      // a group may hold amounts converted from another currency.
      const mixed = query(`select payment_group_id from transactions t join payment_groups g on g.id = payment_group_id
      where g.kind in ('patient_payment', 'lab_payment', 'member_payout') group by 1 having count(distinct ${paidIn}) > 1`);
      expect(mixed).toEqual([]);
    });

    it('owes every lab and doctor something, and has paid them in full, in part and too much', () => {
      // Builds SQL for the sum paid towards one row, in that row's currency. `row` is the alias in
      // the outer query: `i` stands for lab work and anything else for a treatment, which decides
      // the column to join on.
      const paidFor = (row: string, kinds: string) => `coalesce((select sum(${amountIn(`${row}.currency`)})
        from transactions t where t.${row === 'i' ? 'lab_work_item_id' : 'treatment_id'} = ${row}.id
        and paid_at is not null and kind in (${kinds})), 0)`;
      const [expenses, payouts] = [
        "'paid_by_organization_as_expense'",
        "'paid_by_organization_to_organization_member'",
      ];
      const byPatient = paidFor('x', "'paid_by_patient_to_organization', 'patient_credit_applied_to_treatment'");
      // What a doctor has earned with a treatment: a share of what the patient paid, less a share
      // of its expenses, and never below zero. With 200 paid, 50 of expenses, and shares of 0.4
      // and 0.5, that is 80 - 25 = 55.
      const share = `max(0, ${byPatient} * x.assigned_organization_member_profit_share
        - ${paidFor('x', expenses)} * x.assigned_organization_member_expense_share)`;
      // Gives every piece of work a label by comparing what is owed with what was paid, then
      // collects the different labels of each lab or doctor. Work for which nothing is owed gets
      // null, which `group_concat` skips.
      const payees = query(`
        select account, group_concat(distinct case when owed < 0.01 then null when paid < 0.01 then 'nothing'
          when paid < owed - 0.01 then 'a part' when paid > owed + 0.01 then 'too much' else 'all' end) as paid
        from (
          select lab_id as account, amount as owed, ${paidFor('i', expenses)} as paid from lab_work_items i
          union all
          select assigned_organization_member_id, ${share}, ${paidFor('x', payouts)} from treatments x
        ) where account in (select id from labs where organization_id = '${DEMO_CLINIC}'
          union select id from user_organization_associations where organization_id = '${DEMO_CLINIC}')
        group by account`);
      // Without this, an empty result would let the loop below pass unseen.
      expect(payees.length).toBeGreaterThan(4);
      for (const { paid = '' } of payees) {
        expect(String(paid).split(',').sort()).toEqual(['a part', 'all', 'nothing', 'too much']);
      }
    });

    it('has a receptionist who takes the money for every doctor, and moves none of the clinic’s own', () => {
      const { id = '' } = accounts.findAccount({ email: 'receptionist@demo.quorvelane.test' }) ?? {};
      const [treatment] = rows.find('treatments', {}).filter((row) => row.assigned_organization_member_id);
      const money = { organization_id: DEMO_CLINIC, amount: 5, currency: 'USD', paid_at: now };
      const patient = { ...money, patient_profile_id: treatment?.patient_profile_id ?? '' };
      // The order of these keys is the order of the expected answers below: money of patients
      // first, then the clinic's own.
      const kinds = {
        paid_by_patient_to_organization: { ...patient, treatment_id: treatment?.id ?? '' },
        paid_by_patient_as_credit: patient,
        deducted_from_organization_capital: money,
        transferred_out_of_wallet: money,
      };
      const { send } = makeDevice(() => services, id);
      const taken = Object.entries(kinds).map(([kind, row]) => {
        const payment = randomUUID();
        const steps: Write[] = [
          ['insert', 'transactions', payment, { ...row, kind }],
          ['update', 'transactions', payment, { amount: 4 }],
          ['delete', 'transactions', payment],
        ];
        // True only if insert, change and deletion were all accepted, in which case the payment is
        // gone again. `every` stops at the first refusal, so later steps of that kind aren't sent.
        return steps.every((step) => send(step).length === 0);
      });
      expect(taken).toEqual([true, true, false, false]);
    });

    it('gives the owner devices to sign out, one long unused, and brings back none that was signed out', async () => {
      const { id = '' } = accounts.findAccount({ email: demoEmails[0] ?? '' }) ?? {};
      const [phone, tablet] = accounts.listDevices(id);
      expect(Date.parse(now) - Number(tablet?.seenAt)).toBeGreaterThan(90 * DAY_MS);
      // Only the phone is signed out, so after seeding again the tablet has to be the one device
      // left, exactly as it was.
      accounts.revokeSession(id, phone?.id ?? '');
      await seedDemoClinic(services, options);
      expect(accounts.listDevices(id)).toEqual([tablet]);
    });

    it('lets the owner have unread answers with a picture beside a closed conversation, once', async () => {
      const conversations = conversationsOf(store);
      const { id = '' } = accounts.findAccount({ email: demoEmails[0] ?? '' }) ?? {};
      const found = () => conversations.listOf(id).map(({ status, unread }) => [status, unread]);
      expect(found().sort()).toEqual([
        ['open', 2],
        ['resolved', 0],
      ]);
      const open = conversations.listOf(id).find(({ unread }) => unread > 0);
      const answers = conversations.messagesOf(open?.id ?? '');
      // The last message but one, because a short question without a picture follows the answer
      // that has it.
      expect(answers.at(-2)?.files).toMatchObject([{ has_thumbnail: 1 }]);
      await seedDemoClinic(services, options);
      expect(found()).toHaveLength(2);
    });

    it('shows all members but one, and brings back no picture that was taken away', async () => {
      // Profiles also exist for people who belong to no clinic; those don't count here.
      const isMember = (user_id: string | null) => rows.find('user_organization_associations', { user_id }).length > 0;
      const profiles = () => rows.find('user_profiles', {}).filter(({ user_id }) => isMember(user_id));
      const faceless = profiles().filter(({ avatar_file_id }) => !avatar_file_id);
      expect(faceless.map(({ first_name }) => first_name)).toEqual(['فادي']);
      const [shown, other] = profiles().filter(({ avatar_file_id }) => avatar_file_id);
      const picture = rows.read('files', shown?.avatar_file_id ?? '');
      expect(picture).toMatchObject({ owner_user_id: shown?.user_id, upload_status: 'succeeded' });
      expect(await services.objects.signImage(picture as never, { width: 64, quality: 80 }, '')).toContain(picture?.id);

      // Stands for a member who removed the picture. Seeding again must not take the empty field
      // for one that was never filled.
      store.transaction(() => rows.write('user_profiles', { ...other, id: other?.id ?? '', avatar_file_id: null }));
      await seedDemoClinic(services, options);
      expect(rows.read('user_profiles', other?.id ?? '')?.avatar_file_id).toBeNull();
    });

    it('can open every document but two, which other devices still have', async () => {
      const documents = rows.find('patient_documents', {});
      const elsewhere = documents.filter(({ upload_status }) => upload_status !== 'succeeded');
      expect(elsewhere.map(({ upload_status }) => upload_status).sort()).toEqual(['failed', 'processing']);
      for (const { file_id, mime_type, size_bytes, upload_status } of documents) {
        const file = rows.read('files', file_id ?? '') as StoredRow<'files'>;
        // A document repeats the type, size and state of its file, and both have to agree.
        expect(file).toMatchObject({ mime_type, size_bytes, upload_status });
        // A refusal and an empty answer both count as not being here, so one missing file doesn't
        // end the loop with an error.
        const isHere = await services.objects.signDownload(file, '').then(Boolean, () => false);
        expect(isHere).toBe(!elsewhere.some((document) => document.file_id === file_id));
      }

      const first = documents.find(({ name }) => name === 'إطباق أمامي.jpg');
      const series = documents.filter(({ treatment_id }) => treatment_id === first?.treatment_id);
      const newestFirst = series.toSorted((a, b) => String(b.created_at).localeCompare(String(a.created_at)));
      expect(newestFirst).toHaveLength(12);
      // The picture taken first was added last. A list with the newest document on top therefore
      // shows the series in the order in which it was taken.
      expect(newestFirst).toEqual(series.toSorted((a, b) => String(a.taken_at).localeCompare(String(b.taken_at))));
    });

    it('lets one clinic remind its patients, once, also in a database that is older than reminders', async () => {
      const clinic = () => rows.read('organizations', DEMO_CLINIC);
      const preferences = () => rows.find('organization_preferences', { organization_id: DEMO_CLINIC })[0];
      const numberToCall = () =>
        rows.read('org_phone_numbers', preferences()?.preferred_reminders_message_phone_number_id ?? '');
      const send = { organization_id: DEMO_CLINIC, status: 'sent' };
      // As versions without reminders left the database.
      store.transaction(() => {
        // Takes the database back to how it was before reminders: the clinic is simulated again, a
        // send lies in the synced table, and the server's note named `demo_reminders` is gone.
        rows.write('organizations', { ...clinic(), id: DEMO_CLINIC, simulation: 'demo' });
        rows.write('patient_appointment_reminder_sends', { id: randomUUID(), ...send });
        store.sqlite.prepare("delete from server_values where name = 'demo_reminders'").run();
      });
      await seedDemoClinic(services, options);
      // Only the first clinic stops being a simulation; the second must stay one, whatever happens
      // to the first.
      expect([clinic()?.simulation, rows.read('organizations', SECOND_CLINIC)?.simulation]).toEqual(['none', 'demo']);
      expect(numberToCall()).toMatchObject({ value: '+963933345678', verified_at: expect.any(String) });
      // The leftover row has to go from the synced table, while the sends themselves are read from
      // the server's own log.
      expect(rows.find('patient_appointment_reminder_sends', {})).toEqual([]);
      const sends = reminderLog(store).page(DEMO_CLINIC, 0, 1000);
      expect(new Set(sends.map(({ status }) => status)).size).toBeGreaterThan(1);
      expect(sends.every(({ created_at }) => created_at <= now)).toBe(true);

      // An owner who chose no number to call. The next seeding has to respect that, and must not
      // log the reminders a second time.
      const chosen = {
        ...preferences(),
        id: preferences()?.id ?? '',
        preferred_reminders_message_phone_number_id: null,
      };
      store.transaction(() => rows.write('organization_preferences', chosen));
      await seedDemoClinic(services, options);
      expect(numberToCall()).toBeUndefined();
      expect(reminderLog(store).count(DEMO_CLINIC)).toBe(sends.length);
    });

    it('has a copy of yesterday that holds about as much as there is now', () => {
      for (const organization_id of [DEMO_CLINIC, SECOND_CLINIC]) {
        const [copy] = rows.find('backup_records', { organization_id, trigger_type: 'manual' });
        const share = Number(copy?.total_rows) / countRows(store.sqlite.name, organization_id);
        // `countCopies` scales the rows by the clinic's age on the day of the copy: one from
        // yesterday, in a clinic opened 200 days ago, gets 199/200 = 0.995 of them. It can't
        // exceed 1 as long as the copy isn't from the future.
        expect(share).toBeGreaterThan(0.95);
        expect(share).toBeLessThanOrEqual(1);
      }
    });

    it('stays as it is when it is there, but gives a new password to all who have not chosen their own', async () => {
      const changes = () => query('select max(id) as last from sync_operations');
      // Read before the owner's password changes, so the comparison at the end covers that step as
      // well as the seeding.
      const before = changes();
      const [owner = '', ...others] = demoEmails;
      await accounts.setPassword(accounts.findAccount({ email: owner })?.id ?? '', 'my own');
      await seedDemoClinic(services, { ...options, password: 'second-password' });
      // The owner has moved from the given passwords to the own ones, and all others keep their
      // order from `demoEmails`.
      expect(demoSignIns(services)).toEqual({ given: others, own: [owner] });
      const knows = (email: string, password: string) =>
        accounts.hasPassword(accounts.findAccount({ email }), password);
      const known = [knows(owner, 'my own'), ...others.map((email) => knows(email, 'second-password'))];
      expect(await Promise.all(known)).toEqual(demoEmails.map(() => true));
      expect(changes()).toEqual(before);
    });

    // Only once, since it takes as long as all of the above.
    if (now < '2027')
      it('is copied with the same days, visits and balances, but other people', async () => {
        const { id: nadir } = accounts.addAccount({ email: 'nadir@platform.test', confirmed: true });
        setPlatformRoles(services, nadir, ['superadmin_owner']);
        const input: CloneInput = { organizationIds: [DEMO_CLINIC], secret: 'of this test' };
        const job = { kind: 'clone', requested_by: nadir, input } as const;
        // The bare minimum of a running job: a signal that never aborts and a report that nobody
        // reads.
        const inWork = { ...job, id: 'copy', signal: new AbortController().signal, report: () => undefined } as never;
        const everything = () =>
          syncedTableNames.map((table) => [table, ...query(`select count(*) as rows from "${table}"`)]);
        // Counted after the operator's account was added, so that the clean-up has to lead back to
        // exactly this state.
        const before = everything();
        await cloneWork.make(services, inWork);
        // The same secret gives the same disguise, which lets the test work out the id of each
        // copied row from its original.
        const disguise = makeDisguise(input.secret);
        const copyId = disguise.id(DEMO_CLINIC);
        expect(rows.read('organizations', copyId)).toMatchObject({ simulation: 'copy', deletion_scheduled_for: null });
        expect(findLeaks(services, DEMO_CLINIC, copyId)).toEqual([]);
        const numbered = rows
          .find('patient_profiles', { organization_id: DEMO_CLINIC })
          .filter((row) => row.org_local_id);
        // Looks at the end of the number, so an original that merely got something put in front of
        // it is found too.
        const shown = numbered.filter(({ id, org_local_id }) =>
          rows.read('patient_profiles', disguise.id(id))?.org_local_id?.endsWith(String(org_local_id)),
        );
        expect([numbered.length > 0, shown]).toEqual([true, []]);

        // Counts visits by day and status. Both clinics must give the same list, so the copy may
        // neither shift a day nor lose a visit.
        const visits = `
        select substr(starts_at, 1, 10) as day, status, count(*) as visits
        from patient_appointments join patient_profiles on patient_profiles.id = patient_profile_id
        where organization_id = ? group by 1, 2 order by 1, 2`;
        expect(query(visits, copyId)).toEqual(query(visits, DEMO_CLINIC));

        // Sums for each patient and currency what the treatments cost and what the transactions
        // amount to. `total` gives 0 where there are no treatments, while `sum` would give null.
        const balances = (clinicId: string) =>
          query(
            `select patient_profiles.id, currency, (
             select total(amount) from treatments where patient_profile_id = patient_profiles.id and treatments.currency = paid.currency
           ) as owed, total(amount) as paid
           from patient_profiles join transactions as paid on patient_profile_id = patient_profiles.id
           where patient_profiles.organization_id = ? group by 1, 2`,
            clinicId,
          );
        const inCents = (amount: number) => Math.round(amount * 100);
        // The copy multiplies amounts by this factor, so balances have to grow by it as well. With
        // a factor of 3, a balance of 100 - 40 = 60 becomes 300 - 120 = 180. Rounding to cents
        // removes the noise of decimal fractions before the comparison.
        const factor = disguise.amount(1);
        expect(Number.isInteger(factor) && factor > 1).toBe(true);
        const copied = new Map(balances(copyId).map((row) => [`${row.id} ${row.currency}`, row]));
        expect(copied.size).toBeGreaterThan(100);
        for (const { id, currency, owed, paid } of balances(DEMO_CLINIC)) {
          const balance = copied.get(`${disguise.id(String(id))} ${currency}`);
          expect(inCents(Number(balance?.owed) - Number(balance?.paid))).toBe(
            factor * inCents(Number(owed) - Number(paid)),
          );
        }

        // The copy itself says which devices get its rows. `write` finds that out, and would say the same.
        const lastOperation = () => query('select max(id) as last from sync_operations');
        const lastOfCopy = lastOperation();
        // Writes the copy's rows once more with the values they already have, so a new operation
        // could only come from a difference in who gets them.
        store.transaction(() => {
          for (const table of ['treatments', 'transactions', 'patient_appointments', 'patient_documents'] as const) {
            for (const row of rows.find(table, {})) {
              if (clinicOf(rows.read as ReadRow, table, row) === copyId) rows.write(table, row);
            }
          }
        });
        expect(lastOperation()).toEqual(lastOfCopy);

        await cloneWork.clean(services, inWork);
        // The files are tidied up separately from the rows, and only after these are gone.
        await services.objects.tidy(new AbortController().signal);
        expect(everything()).toEqual(before);
        const beginning = copyId.slice(0, 9);
        // Searches all tables of the database, not only the synced ones counted above. Since whole
        // rows are searched as text, an id inside a longer value, such as a path or stored JSON,
        // is found too.
        const traces = query("select name from sqlite_schema where type = 'table'").filter(({ name }) =>
          JSON.stringify(query(`select * from "${name}"`)).includes(beginning),
        );
        expect(traces).toEqual([]);
      });
  },
);

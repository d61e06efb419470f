/*
 * Builds the random work that devices do on their own databases. A task picks one of the first few
 * rows that the device holds and changes it through `device.write`; adding a patient needs no row,
 * so work can begin on an empty database. Choices are drawn from the `random` handed in, but ids
 * and times are not, so one seed does not give the same ids twice.
 */
import { randomUUID } from 'node:crypto';
import type { LockContext } from '@powersync/common';
import { HOUR_MS } from '@quorvelane/domain/durations';
import type { Random } from '../../apps/server/src/sampleClinics/random.ts';
import type { Device } from './makeDevice';

/** What people do in a clinic all day, each of them on their own device, often to the same rows. */
export const makeWork = (random: Random, organizationId: string) => {
  // Shared by texts, phone numbers, amounts and hours, and never lowered. In the first
  // `addPatient` the names take 1 and 2, and the phone number becomes +9633.
  let count = 0;
  /** Never the same text twice, so that the history can be searched for it. */
  const word = () => `كلمة ${++count}`;
  const now = () => new Date().toISOString();
  const at = (hours: number) => new Date(Date.now() + hours * HOUR_MS).toISOString();

  const insert = async (tx: LockContext, table: string, values: Record<string, unknown>) => {
    const id = randomUUID();
    // The values come last, so a caller may set its own `created_at`. None may pass an `id`, or
    // the one returned would not be that of the row.
    const row = { id, created_at: now(), ...values };
    // `Object.keys` and `Object.values` go through the row in the same order, which is what ties
    // each `?` to its column.
    const columns = Object.keys(row);
    await tx.execute(
      `insert into ${table} (${columns.join(', ')}) values (${columns.map(() => '?').join(', ')})`,
      Object.values(row),
    );
    return id;
  };
  /** One of a few rows: the devices shall get in each other's way. */
  const anyOf = async ({ all }: Device, table: string) => {
    // The order matters: devices with the same rows then choose among the same four ids, and
    // clash.
    const rows = await all<{ id: string }>(`select id from ${table} order by id limit 4`);
    return rows.length > 0 ? random.pick(rows).id : undefined;
  };
  /** Work on a row that the device knows; without one, nothing is done. */
  const onAny =
    (table: string, work: (tx: LockContext, id: string) => Promise<unknown>) =>
    async (device: Device): Promise<void> => {
      const id = await anyOf(device, table);
      if (id) await device.write((tx) => work(tx, id));
    };

  const addPatient = (device: Device) =>
    device.write(async (tx) => {
      const patient = { organization_id: organizationId, first_name: word(), last_name: word() };
      const patient_profile_id = await insert(tx, 'patient_profiles', patient);
      await insert(tx, 'patient_phone_numbers', { patient_profile_id, value: `+963${++count}`, order_key: 'a0' });
    });

  const tasks = [
    addPatient,
    onAny('patient_profiles', (tx, id) => {
      // One column at a time, so two devices may change different columns of the same patient, or
      // the same one.
      const column = random.pick(['first_name', 'last_name', 'address', 'note']);
      return tx.execute(`update patient_profiles set ${column} = ?, updated_at = ? where id = ?`, [word(), now(), id]);
    }),
    onAny('patient_profiles', (tx, patient_profile_id) =>
      insert(tx, 'patient_phone_numbers', { patient_profile_id, value: `+963${++count}`, order_key: 'a1' }),
    ),
    onAny('patient_phone_numbers', (tx, id) => tx.execute('delete from patient_phone_numbers where id = ?', [id])),
    onAny('patient_profiles', (tx, patient_profile_id) =>
      insert(tx, 'patient_appointments', {
        patient_profile_id,
        starts_at: at(count),
        ends_at: at(count + 1),
        status: 'scheduled',
      }),
    ),
    onAny('patient_appointments', (tx, id) => {
      // Raised once and used for both ends: with `count` at 6, the visit moves to 7 hours from now
      // and ends after 8.
      const hours = ++count;
      return tx.execute('update patient_appointments set starts_at = ?, ends_at = ? where id = ?', [
        at(hours),
        at(hours + 1),
        id,
      ]);
    }),
    onAny('patient_appointments', (tx, id) =>
      tx.execute('update patient_appointments set status = ?, canceled_at = ?, notes = ? where id = ?', [
        'cancelled',
        now(),
        word(),
        id,
      ]),
    ),
    // An assistant may not do this: the server must refuse it.
    onAny('patient_profiles', async (tx, patient_profile_id) => {
      // Spread into both the treatment and its payment, so the amount paid equals the amount due.
      const price = { amount: ++count, currency: 'USD' };
      const treatment_id = await insert(tx, 'treatments', { patient_profile_id, ...price });
      await insert(tx, 'treatment_tooth_associations', { treatment_id, tooth_id: 'Tooth11' });
      const kind = 'paid_by_patient_to_organization';
      const payment = { organization_id: organizationId, kind, treatment_id, patient_profile_id, paid_at: now() };
      await insert(tx, 'transactions', { ...payment, ...price });
    }),
    onAny('treatments', (tx, id) => tx.execute('update treatments set notes = ? where id = ?', [word(), id])),
    onAny('treatments', async (tx, id) => {
      // What points to the treatment goes first, so that no payment or tooth is left with a
      // `treatment_id` that leads nowhere.
      await tx.execute('delete from transactions where treatment_id = ?', [id]);
      await tx.execute('delete from treatment_tooth_associations where treatment_id = ?', [id]);
      await tx.execute('delete from treatments where id = ?', [id]);
    }),
  ];
  return { addPatient, anything: (device: Device) => random.pick(tasks)(device) };
};

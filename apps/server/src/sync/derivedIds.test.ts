/*
 * Checks how the server treats ids that devices compute from a clinic's id and a digest, so that
 * two devices of one clinic arrive at the same row. Small builders return lists of writes, which
 * two devices from different clinics send under the same id. The server and both clinics are
 * shared, so each test hashes its own words to get ids that don't collide. The last test also
 * rebuilds a table in an older form and restarts the server on it.
 */
import { createHash, randomUUID } from 'node:crypto';
import { derivedId } from '@quorvelane/domain/derivedIds';
import { afterAll, describe, expect, it } from 'vitest';
import { forgetSteps } from '../test/forgetSteps.ts';
import { makeDevice, type Write } from '../test/makeDevice.ts';
import { startTestServer } from '../test/startTestServer.ts';

const server = await startTestServer();
afterAll(() => server.stop());
const own = await server.makeClinic({ rana: ['owner'] });
const other = await server.makeClinic({ stranger: ['owner'] });
const rana = makeDevice(() => server.services, own.members.rana.userId);
const stranger = makeDevice(() => server.services, other.members.stranger.userId);

const now = new Date().toISOString();
/**
 * The same text gives the same 64 hex digits, so an id can be made again anywhere from its word.
 */
const digitsOf = (text: string) => createHash('sha256').update(text).digest('hex');
/** As devices made them before they began with the clinic's id. */
const olderId = (digits: string) =>
  `${digits.slice(0, 8)}-${digits.slice(8, 12)}-8${digits.slice(13, 16)}-8${digits.slice(17, 20)}-${digits.slice(20, 32)}`;

const nameOf = (organization_id: string, id: string, name: string): Write[] => [
  ['insert', 'default_wallet_names', id, { organization_id, currency: 'USD', name }],
];
const correctionOf = (organization_id: string, id: string): Write[] => {
  const money = { amount: 7, currency: 'USD', paid_at: now };
  return [['insert', 'transactions', id, { organization_id, kind: 'added_to_organization_capital', ...money }]];
};
const creditOf = (organization_id: string, id: string, amount = 20): Write[] => {
  // Each call makes a new patient, so two calls with the same credit id repeat the credit but not
  // the patient.
  const patient_profile_id = randomUUID();
  const money = { kind: 'paid_by_patient_as_credit', amount, currency: 'USD', paid_at: now };
  return [
    ['insert', 'patient_profiles', patient_profile_id, { organization_id, first_name: 'ليان' }],
    ['insert', 'transactions', id, { organization_id, patient_profile_id, ...money }],
  ];
};
const conversionOf = (organization_id: string, id: string): Write[] => [
  ['insert', 'payment_groups', id, { organization_id, kind: 'credit_conversion' }],
];

describe('an id that is derived from a clinic', () => {
  it.each<[string, (organizationId: string, id: string) => Write[]]>([
    ['the name of a currency’s own wallet', (clinic, id) => nameOf(clinic, id, 'الصندوق')],
    ['the first correction of a wallet', correctionOf],
    ['credit made of a payment', creditOf],
    ['the payment that such credit belongs to', conversionOf],
  ])('is accepted from no other clinic: %s', (what, writes) => {
    // The id belongs to Rana's clinic, while the first attempt to use it comes from the other one.
    const id = derivedId(own.organizationId, digitsOf(what));
    const attempt = writes(other.organizationId, id);
    // Each write of the attempt is refused, including the new patient in the case of credit, whose
    // own id is random: a transaction fails as a whole.
    expect(stranger.send(...attempt)).toMatchObject(attempt.map(() => ({ code: 'other_clinic' })));
    // The refused attempt has left nothing behind that would take the id from its own clinic.
    expect(rana.send(...writes(own.organizationId, id))).toEqual([]);
  });

  it('is not folded into a row of another clinic', () => {
    const id = derivedId(own.organizationId, digitsOf('EUR'));
    const euros = (organization_id: string): Write[] => [
      ['insert', 'default_wallet_names', id, { organization_id, currency: 'EUR', name: 'صندوق اليورو' }],
    ];
    const name = { organization_id: other.organizationId, currency: 'EUR', name: 'يورو' };
    // The other clinic now has a name for its euros under a random id. A second name for the same
    // currency could be folded into that row, which must not happen with an id of Rana's clinic.
    expect(stranger.send(['insert', 'default_wallet_names', randomUUID(), name])).toEqual([]);
    expect(stranger.send(...euros(other.organizationId))).not.toEqual([]);
    expect(rana.send(...euros(own.organizationId))).toEqual([]);
    // The update finds its row by the derived id, which shows that the insert was stored under it.
    expect(rana.send(['update', 'default_wallet_names', id, { name: 'اليورو' }])).toEqual([]);
    expect(server.services.rows.read('default_wallet_names', id)?.name).toBe('اليورو');
  });
});

it('still accepts ids from devices that derive them in the older way', () => {
  const credit = olderId(digitsOf('credit'));
  expect(rana.send(...correctionOf(own.organizationId, olderId(digitsOf('correction'))))).toEqual([]);
  expect(rana.send(...creditOf(own.organizationId, credit))).toEqual([]);
});

it('knows for each clinic how much credit it made of a payment, also from before credit was kept by clinic', async () => {
  const [kept, deleted] = [olderId(digitsOf('kept')), olderId(digitsOf('deleted'))];
  for (const id of [kept, deleted]) expect(rana.send(...creditOf(own.organizationId, id))).toEqual([]);
  // The transaction goes, but the record of how much credit was made must outlast it; the end of
  // the test depends on that.
  expect(rana.send(['delete', 'transactions', deleted])).toEqual([]);
  // Puts the table back into its older form, with an id and an amount but no clinic. The amounts
  // of 20 are kept, and after the restart they have to count for Rana's clinic.
  server.services.store.sqlite.exec(`
    create table older (id text primary key, amount real not null) strict, without rowid;
    insert into older select id, amount from credit_deposits;
    drop table credit_deposits;
    alter table older rename to credit_deposits;
  `);
  await forgetSteps(server);
  await server.restart();

  const amountOf = (id: string) => server.services.rows.read('transactions', id)?.amount;
  // A second device of the clinic took more of the first payment, and the same of the second one.
  expect(rana.send(...creditOf(own.organizationId, kept, 30))).toEqual([]);
  expect(rana.send(...creditOf(own.organizationId, deleted))).toEqual([]);
  // The first credit goes from 20 to 30, not to 50, since a device sends the whole amount. The
  // second is again 20, which adds nothing, so the deleted row doesn't return.
  expect([amountOf(kept), amountOf(deleted)]).toEqual([30, undefined]);
  // Nobody else's credit counts.
  expect(stranger.send(...creditOf(other.organizationId, deleted))).toEqual([]);
  // For the other clinic the same id starts from zero, so its 20 makes a row.
  expect(amountOf(deleted)).toBe(20);
});

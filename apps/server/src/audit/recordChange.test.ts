/*
 * Checks what reaches audit_log when rows are written, by sending changes to a test server and
 * reading the clinic's entries back from SQLite. Both tests share one server, one clinic and one
 * member, so the history grows from the first test into the second. The first sends its changes
 * through a device and follows the names that an entry takes from the rows around the changed one.
 * The second also calls applyChange directly, and looks at what must stay out of the history.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, expect, it } from 'vitest';
import { applyChange } from '../sync/applyChange.ts';
import { makeDevice } from '../test/makeDevice.ts';
import { startTestServer } from '../test/startTestServer.ts';
import type { AuditRecord } from './auditLog.ts';

const server = await startTestServer();
afterAll(() => server.stop());
const { organizationId, members } = await server.makeClinic({ owner: ['owner'] });
const { store, rows } = server.services;
const { userId, memberId } = members.owner;
// Entries take the actor's name and gender from the profile, so it must be filled before the first
// change. The spread comes after the new id, so an existing profile keeps its own.
store.transaction(() => {
  const [profile] = rows.find('user_profiles', { user_id: userId });
  rows.write('user_profiles', {
    id: randomUUID(),
    ...profile,
    user_id: userId,
    first_name: 'رنا',
    last_name: 'عيد',
    gender: 'f',
  });
});
const device = makeDevice(() => server.services, userId);

/**
 * The order by id puts the newest entry last, on which lastOf and at(-1) rely. Metadata is stored
 * as JSON text and parsed here, so that the tests can compare its fields.
 */
const history = () =>
  (
    store.sqlite
      .prepare('select * from audit_log where organization_id = ? order by id')
      .all(organizationId) as AuditRecord[]
  ).map((record) => ({ ...record, metadata: JSON.parse(record.metadata) }));
const lastOf = (table: string) => history().findLast(({ table_name }) => table_name === table);

it('records who changed what in one write, with the names as they are at that time', () => {
  const [patient, type, service, treatment] = [randomUUID(), randomUUID(), randomUUID(), randomUUID()];
  const clinic = { organization_id: organizationId };
  const refused = device.send(
    ['insert', 'patient_profiles', patient, { ...clinic, first_name: 'سامر', last_name: 'خوري' }],
    ['insert', 'treatment_types', type, { ...clinic, name: 'Cleaning' }],
    [
      'insert',
      'treatment_type_organization_customizations',
      service,
      { ...clinic, treatment_type_id: type, name: 'تنظيف', archived: false },
    ],
    [
      'insert',
      'treatments',
      treatment,
      { patient_profile_id: patient, treatment_type_id: type, assigned_organization_member_id: memberId },
    ],
  );
  expect(refused).toEqual([]);
  const written = history();
  // The exact list also proves that setting up the clinic and the profile left no entry in its
  // history.
  expect(written.map(({ client_change_id }) => client_change_id)).toEqual([1, 2, 3, 4]);
  expect(new Set(written.map(({ batch_id }) => batch_id)).size).toBe(1);
  // The clinic's own name for the service wins over the base name 'Cleaning', and the stored
  // gender 'f' is told as 'female'.
  expect(written.at(-1)).toMatchObject({
    table_name: 'treatments',
    operation: 'INSERT',
    user_organization_association_id: memberId,
    local_client_transaction_id: '1',
    performed_by_user_name: 'رنا عيد',
    metadata: {
      v: 2,
      snapshot: { id: treatment, patient_profile_id: patient },
      actor: { gender: 'female' },
      related: {
        patient: { id: patient, firstName: 'سامر', lastName: 'خوري' },
        treatment: { id: treatment, treatmentType: { name: 'تنظيف' } },
        treatmentType: { name: 'تنظيف' },
        memberNames: { [memberId]: 'رنا عيد' },
      },
    },
  });

  // Sent as 1, but recorded as true: fromStored converts both the snapshot and the diff. toEqual
  // on the diff fails if any further column is listed as changed.
  device.send(['update', 'treatment_type_organization_customizations', service, { archived: 1 }]);
  const archived = lastOf('treatment_type_organization_customizations');
  expect(archived).toMatchObject({ operation: 'UPDATE', metadata: { snapshot: { archived: true } } });
  expect(archived?.metadata.diff).toEqual({ archived: { before: false, after: true } });

  // A step has no treatment type of its own; the name is reached through the customization that it
  // belongs to.
  const step = randomUUID();
  const ofService = { treatment_type_organization_customizations_id: service };
  device.send(['insert', 'treatment_type_steps', step, { ...ofService, name: 'تلميع' }]);
  device.send(['update', 'treatment_type_steps', step, { name: 'تلميع الأسنان' }]);
  expect(lastOf('treatment_type_steps')?.metadata.related).toMatchObject({ treatmentType: { name: 'تنظيف' } });

  const [payment, part] = [randomUUID(), randomUUID()];
  device.send(
    ['insert', 'payment_groups', payment, { ...clinic, kind: 'patient_payment' }],
    [
      'insert',
      'transactions',
      part,
      {
        ...clinic,
        kind: 'paid_by_patient_to_organization',
        amount: 5,
        currency: 'USD',
        patient_profile_id: patient,
        payment_group_id: payment,
      },
    ],
  );
  // Only the group changes here, and it has no patient column: the patient comes from a
  // transaction with its payment_group_id.
  device.send(['update', 'payment_groups', payment, { notes: 'نقدًا' }]);
  expect(lastOf('payment_groups')).toMatchObject({
    operation: 'UPDATE',
    metadata: { related: { patient: { id: patient } } },
  });

  const tooth = randomUUID();
  device.send(['insert', 'treatment_tooth_associations', tooth, { treatment_id: treatment, tooth_id: 'Tooth11' }]);
  // Deleting the treatment also records the deletion of its tooth row. That entry finds its
  // patient through the treatment, which must therefore still be readable while the history is
  // written.
  device.send(['delete', 'treatments', treatment]);
  expect(lastOf('treatment_tooth_associations')).toMatchObject({
    operation: 'DELETE',
    metadata: { snapshot: { id: tooth, tooth_id: 'Tooth11' }, related: { patient: { id: patient } } },
  });
});

it('records no secrets, no refused changes and nothing that the server calculates', () => {
  // Counted first, since the entries of the test before are still there.
  const count = history().length;
  device.send(['insert', 'patient_profiles', randomUUID(), { organization_id: organizationId, gender: 'x' }]);
  expect(history()).toHaveLength(count);

  const invite = { organization_id: organizationId, code: '123456', roles: '["doctor"]' };
  const actor = { userId, batchId: randomUUID() };
  applyChange(server.services, actor, { table: 'user_organization_invites', id: randomUUID(), row: invite });
  const { metadata } = lastOf('user_organization_invites') ?? {};
  expect(metadata.snapshot).toMatchObject({ roles: ['doctor'] });
  // Searches the whole metadata as text, so the code would be found in any part of it, not just in
  // the snapshot.
  expect(JSON.stringify(metadata)).not.toContain('123456');

  // Starts from the current row, so that roles alone differ and the diff has one column. The
  // member is no longer an owner afterwards, which a test added below would inherit.
  const membership = { ...rows.read('user_organization_associations', memberId), roles: '["assistant"]' };
  applyChange(server.services, actor, { table: 'user_organization_associations', id: memberId, row: membership });
  expect(lastOf('user_organization_associations')?.metadata.diff).toEqual({
    roles: { before: ['owner'], after: ['assistant'] },
  });
  expect(lastOf('resolved_permissions')).toBeUndefined();
});

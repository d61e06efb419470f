/*
 * Tests the history of reminder messages, its removal together with a clinic, and the preview of
 * the message templates. Rows of the history are written straight into the log by a helper, so no
 * message has to be sent. One test server serves all tests, and each makes its own clinics to keep
 * the counts apart.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { deleteAccount } from '../auth/deletion/deleteAccount.ts';
import { reminderLog } from '../reminders/reminderLog.ts';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

/**
 * All rows of one call share the same times, so only their ids can tell them apart in order. With
 * a count of 5, the first four have a delivery known since a millisecond ago, and the fifth one
 * becomes known in a minute. With a count of 1, the only row is such a late one.
 */
const addSends = (organization_id: string, patient_profile_id: string, count: number) => {
  const at = new Date().toISOString();
  for (let index = 0; index < count; index++) {
    reminderLog(server.services.store).add({
      organization_id,
      patient_profile_id,
      patient_appointment_id: randomUUID(),
      starts_at: at,
      kind: 'reminder',
      reminds: 1,
      status: 'sent',
      channel: 'sms',
      delivery_status: 'delivered',
      // The newest one is not yet known to have arrived.
      delivery_known_at: new Date(Date.now() + (index === count - 1 ? 60_000 : -1)).toISOString(),
      created_at: at,
    });
  }
};

it('gives the history page by page, the newest first, with names only for who may see patients', async () => {
  const { organizationId, members } = await server.makeClinic({ owner: ['owner'], reader: [], stranger: [] });
  const other = await server.makeClinic({ owner: ['owner'] });
  const { rows, store } = server.services;
  const patient = randomUUID();
  store.transaction(() => {
    rows.write('patient_profiles', {
      id: patient,
      organization_id: organizationId,
      first_name: 'سامر',
      last_name: 'عيد',
    });
    // The reader has no role, only this single right: enough to open the history, but not to see
    // patients.
    const right = { user_id: members.reader.userId, organization_id: organizationId };
    rows.write('resolved_permissions', {
      id: randomUUID(),
      ...right,
      resource: 'organization_settings',
      action: 'view',
    });
  });
  addSends(organizationId, patient, 5);
  // The same patient id in another clinic: this row must show up neither in the pages nor in the
  // total.
  addSends(other.organizationId, patient, 1);

  // With two rows to a page, the five rows make pages of two, two and one.
  const view = (by: typeof members.owner, cursor: number) =>
    by.api.appointmentReminders.opsView.query({ organizationId, cursor, pageSize: 2 });
  const first = await view(members.owner, 0);
  expect(first.rows).toMatchObject([
    { status: 'sent', deliveryStatus: null, kind: 'reminder', channel: 'sms', patientName: 'سامر عيد' },
    { deliveryStatus: 'delivered' },
  ]);
  const second = await view(members.owner, first.nextPage ?? 0);
  // A message that is sent meanwhile moves no page.
  addSends(organizationId, patient, 1);
  const third = await view(members.owner, second.nextPage ?? 0);
  const ids = [first, second, third].flatMap((page) => page.rows.map(({ id }) => Number(id)));
  // Strictly falling ids without repeats show that the pages neither overlap nor change order.
  // They arrive as strings and are turned into numbers above, since "10" would sort before "9".
  expect(ids).toEqual([...new Set(ids)].sort((a, b) => b - a));
  // The row added between the pages appears in none of them, and the total is that of the first
  // page, taken before it was added.
  expect([ids.length, first.totalCount, third.nextPage]).toEqual([5, 5, null]);

  expect((await view(members.reader, 0)).rows.map(({ patientName }) => patientName)).toEqual([null, null]);
  await expect(view(members.stranger, 0)).rejects.toThrow('FORBIDDEN');
  // Being an owner counts only in one's own clinic.
  await expect(view(other.members.owner, 0)).rejects.toThrow('FORBIDDEN');
});

it('deletes the history with its clinic, and keeps that of others', async () => {
  const [gone, other] = [await server.makeClinic({ owner: ['owner'] }), await server.makeClinic({ owner: ['owner'] })];
  for (const { organizationId } of [gone, other]) addSends(organizationId, randomUUID(), 1);
  // The signal is never aborted, so the deletion can run to its end.
  await deleteAccount(server.services, gone.members.owner.userId, new AbortController().signal);
  const log = reminderLog(server.services.store);
  expect([gone, other].map(({ organizationId }) => log.count(organizationId))).toEqual([0, 1]);
});

it('previews the three WhatsApp templates, with a placeholder for the contact number only where one is asked for', async () => {
  const { organizationId, members } = await server.makeClinic({ owner: ['owner'] });
  for (const withContactInstruction of [true, false]) {
    const { templates } = await members.owner.api.appointmentReminders.previewTemplates.query({
      organizationId,
      withContactInstruction,
    });
    expect(templates.map(({ kind }) => kind)).toEqual(['reminder', 'change_notification', 'cancellation']);
    // Checked both ways: the placeholder must be in each body when asked for, and in none
    // otherwise.
    for (const { body } of templates) expect(body.includes('{{contactInstruction}}')).toBe(withContactInstruction);
  }
});

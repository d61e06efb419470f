/*
 * Runs made-up audit entries through grouping, hiding of repeated rows, payment headlines and
 * amounts in another currency. `change` builds entries that share member, transaction, batch and
 * timestamp, so they form one write unless a case overrides one of these. Most cases call a single
 * step, while those that call `visibleAuditGroups(groupAuditRows(...))` run the steps together.
 * Some assertions compare by identity, because an unchanged row, array or group has to remain the
 * same object.
 */
import type { AuditLogRow, AuditMetadataV2 } from '@quorvelane/domain/auditEntries';
import { describe, expect, it } from 'vitest';
import { groupAuditRows, paymentOfGroup, paymentParties, visibleAuditGroups, visibleAuditRows } from './groups';

/**
 * Shared by the whole suite: it makes ids unique and change numbers rise. Entries with the default
 * timestamp therefore sort in the order in which they were built, not the order in which a test
 * lists them.
 */
let count = 0;
/**
 * Overrides for the entry's columns and the parts of its metadata lie side by side; `change`
 * separates them and applies the columns last, over its defaults.
 */
type Given = Partial<Omit<AuditLogRow, 'metadata'>> & Omit<AuditMetadataV2, 'v'>;
/** A change with metadata of version 2. */
const change = (
  operation: AuditLogRow['operation'],
  table_name: string,
  { snapshot, diff, actor, related, ...given }: Given = {},
): AuditLogRow => ({
  id: `entry-${++count}`,
  table_name,
  operation,
  created_at: '2026-03-02T09:00:00.000Z',
  client_change_id: count,
  user_organization_association_id: 'rana',
  local_client_transaction_id: '1',
  batch_id: 'batch',
  performed_by_user_name: 'رنا الحلبي',
  metadata: { v: 2, snapshot, diff, actor, related },
  ...given,
});
/**
 * Metadata without `v: 2` stands for the older format. Such entries have no snapshot to compare,
 * so they are neither hidden as repeats nor used as a payment's headline.
 */
const older = (row: AuditLogRow): AuditLogRow => ({ ...row, metadata: { after: {} } });
const idsOf = (rows: readonly AuditLogRow[]) => rows.map(({ id }) => id);

describe('a group', () => {
  it('has the entries of one write by one member, in write order and without duplicates', () => {
    // The number is given as text to prove that sorting is numeric: as text, '10' would come
    // before '2'. The entry is listed twice below, as if two pages overlapped.
    const tenth = change('INSERT', 'treatments', { id: 'tenth', client_change_id: '10' });
    const rows = [
      change('INSERT', 'labs', { id: 'server', client_change_id: null }),
      tenth,
      change('UPDATE', 'labs', { id: 'second', client_change_id: 2, actor: { gender: 'female' } }),
      change('UPDATE', 'labs', { id: 'other member', user_organization_association_id: 'samer' }),
      change('UPDATE', 'labs', { id: 'other write', local_client_transaction_id: '2' }),
      change('UPDATE', 'labs', { id: 'other batch', batch_id: 'later' }),
      tenth,
      change('INSERT', 'labs', { id: 'before', created_at: '2026-03-02T08:59:00Z', client_change_id: 99 }),
      change('INSERT', 'labs', { id: 'another of the server', client_change_id: null }),
    ];
    const groups = groupAuditRows(rows);
    // Time decides first, so `before` leads in spite of its number 99. Then come 2 and 10, and
    // last the two without a number, which their ids put in order. The groups themselves follow
    // the first appearance of their keys in the input.
    expect(groups.map((group) => idsOf(group.rows))).toEqual([
      ['before', 'second', 'tenth', 'another of the server', 'server'],
      ['other member'],
      ['other write'],
      ['other batch'],
    ]);
    // The gender is taken from the first row in write order only. `before` has no actor, so the
    // result is null although `second` names one. `lastActivityAt` comes from the last row.
    expect(groups[0]).toMatchObject({
      key: 'rana::1::batch',
      localClientTransactionId: '1',
      batchId: 'batch',
      lastActivityAt: '2026-03-02T09:00:00.000Z',
      performedByUserName: 'رنا الحلبي',
      actorGender: null,
      tableNames: ['labs', 'treatments'],
    });
  });

  it('is also made of entries that lack nearly all their values', () => {
    // Equal timestamps are not parsed, so 'never' does no harm. The change number becomes NaN,
    // which is neither smaller nor larger, and that leaves the ids to decide. Both rows have the
    // same key even without a batch.
    const broken = { created_at: 'never', client_change_id: 'x', batch_id: undefined, metadata: 'text' } as never;
    // The id is set after the broken values are spread, so the two rows stay distinct and aren't
    // dropped as duplicates.
    const rows = ['b', 'a'].map((id) => ({ ...change('UPDATE', 'labs'), ...(broken as object), id }));
    const [group, ...others] = visibleAuditGroups(groupAuditRows(rows));
    expect(others).toEqual([]);
    expect(idsOf(group?.rows ?? [])).toEqual(['a', 'b']);
  });
});

describe('a row that only repeats others of the same write', () => {
  // `updated_at` is a hidden column, so this diff alone counts as no visible change, while
  // `renamed` adds a column that is shown.
  const touched = { updated_at: { before: 1, after: 2 } };
  const renamed = { ...touched, first_name: { before: 'a', after: 'b' } };
  const patient = { id: 'p' };
  // The part's own id 'x' plays no role: the lookup follows its foreign key to the patient, or to
  // the treatment in the next fixture.
  const ofPatient = { snapshot: { id: 'x', patient_profile_id: 'p' } };
  const ofTreatment = { snapshot: { id: 'x', treatment_id: 't' } };
  const treatment = { snapshot: { id: 't' } };
  const phone = change('UPDATE', 'patient_phone_numbers', ofPatient);
  const tooth = change('INSERT', 'treatment_tooth_associations', ofTreatment);
  const file = change('INSERT', 'files', { snapshot: { id: 'f' } });
  const statusEvent = (reason: unknown) =>
    change('INSERT', 'patient_appointment_status_events', { snapshot: { reason } });

  // Each case gives a row, the other rows of its write and whether the row stays. A part normally
  // goes only if its owner was added or deleted with it: the tooth is hidden beside an INSERT of
  // treatment 't' but shown beside an UPDATE. Amounts in another currency, files and service names
  // go beside any change of their owner. A deleted label hides its deleted associations, but a new
  // label doesn't hide who gets it.
  it.each<[string, AuditLogRow, AuditLogRow[], boolean]>([
    [
      'the phone number of a new patient',
      change('INSERT', 'patient_phone_numbers', ofPatient),
      [change('INSERT', 'patient_profiles', { snapshot: patient })],
      false,
    ],
    ['a new phone number', change('INSERT', 'patient_phone_numbers', ofPatient), [], true],
    [
      'a patient who was only touched when a number changed',
      change('UPDATE', 'patient_profiles', { snapshot: patient, diff: touched }),
      [phone],
      false,
    ],
    [
      'a patient renamed with it',
      change('UPDATE', 'patient_profiles', { snapshot: patient, diff: renamed }),
      [phone],
      true,
    ],
    ['a number edited with its patient', phone, [change('UPDATE', 'patient_profiles', { snapshot: patient })], true],
    [
      'a reminder moved with its task',
      change('UPDATE', 'todo_reminders', { snapshot: { todo_id: 'd' } }),
      [change('UPDATE', 'todos', { snapshot: { id: 'd' } })],
      true,
    ],
    [
      'a label of a new patient',
      change('INSERT', 'patient_profile_label_associations', ofPatient),
      [change('INSERT', 'patient_profiles', { snapshot: patient })],
      false,
    ],
    ['a tooth of a new treatment', tooth, [change('INSERT', 'treatments', treatment)], false],
    ['a tooth added later', tooth, [change('UPDATE', 'treatments', treatment)], true],
    [
      'a tooth of a deleted treatment',
      change('DELETE', 'treatment_tooth_associations', ofTreatment),
      [change('DELETE', 'treatments', treatment)],
      false,
    ],
    [
      'a label of a deleted treatment',
      change('DELETE', 'treatment_label_associations', ofTreatment),
      [change('DELETE', 'treatments', treatment)],
      false,
    ],
    [
      'a deleted label of somebody who had it',
      change('DELETE', 'patient_profile_label_associations', { snapshot: { patient_profile_label_id: 'l' } }),
      [change('DELETE', 'patient_profile_labels', { snapshot: { id: 'l' } })],
      false,
    ],
    [
      'who gets a new label',
      change('INSERT', 'patient_profile_label_associations', { snapshot: { patient_profile_label_id: 'l' } }),
      [change('INSERT', 'patient_profile_labels', { snapshot: { id: 'l' } })],
      true,
    ],
    [
      'the questions of a new form',
      change('INSERT', 'form_template_versions', { snapshot: { form_template_id: 'f' } }),
      [change('INSERT', 'form_templates', { snapshot: { id: 'f' } })],
      false,
    ],
    [
      'the reminder of a new task',
      change('INSERT', 'todo_reminders', { snapshot: { todo_id: 'd' } }),
      [change('INSERT', 'todos', { snapshot: { id: 'd' } })],
      false,
    ],
    [
      'an amount in another currency',
      change('UPDATE', 'transaction_other_currency_amounts', { snapshot: { transaction_id: 'm' } }),
      [change('UPDATE', 'transactions', { snapshot: { id: 'm' } })],
      false,
    ],
    [
      'the name of a service in all clinics',
      change('INSERT', 'treatment_types_translations', { snapshot: { treatment_type_id: 's' } }),
      [change('INSERT', 'treatment_type_organization_customizations', { snapshot: { treatment_type_id: 's' } })],
      false,
    ],
    [
      'the invitation by which somebody joins',
      change('UPDATE', 'user_organization_invites', { snapshot: { id: 'i' } }),
      [change('INSERT', 'user_organization_associations', { snapshot: { joined_using_invite_id: 'i' } })],
      false,
    ],
    ['the file of a document', file, [change('INSERT', 'patient_documents', { snapshot: { file_id: 'f' } })], false],
    ['a file of its own', file, [], true],
    ['a new status without a reason', statusEvent(' '), [], false],
    ['a new status with a reason', statusEvent('سفر'), [], true],
    ['an older entry of a new status', older(statusEvent(null)), [], true],
  ])('%s', (_, row, others, isShown) => {
    // `includes` compares by identity, so the row must come through as the very object that went
    // in.
    expect(visibleAuditRows([row, ...others]).includes(row)).toBe(isShown);
  });

  it('is the second version of a form whose questions two people have changed', () => {
    // The first version for 'f' is kept and the second is hidden. 'g' is another form, so its
    // first version stays. The order of the rows matters here, since the filter remembers the
    // forms it has already met.
    const [own, merged, other] = ['f', 'f', 'g'].map((form_template_id) =>
      change('INSERT', 'form_template_versions', { snapshot: { form_template_id } }),
    );
    expect(visibleAuditRows([own, merged, other] as AuditLogRow[])).toEqual([own, other]);
  });

  it('is hidden, as are groups without other rows; unchanged groups stay the same objects', () => {
    // Three batches make three groups. The one called 'silent' holds only a status event without a
    // reason, so it loses its single row and disappears.
    const groups = groupAuditRows([
      change('INSERT', 'labs', { batch_id: 'untouched' }),
      { ...statusEvent(null), batch_id: 'silent' },
      change('INSERT', 'treatments', treatment),
      tooth,
    ]);
    const visible = visibleAuditGroups(groups);
    expect(visible.map(({ rows }) => rows.length)).toEqual([1, 1]);
    // `toBe` rather than `toEqual`: a copy with equal contents would cause needless rendering.
    expect(visible[0]).toBe(groups[0]);
    // The table names still include the hidden tooth. They begin with it because `tooth` was built
    // before this test ran and so has the lower change number, although it is listed last.
    expect(visible[1]).toMatchObject({ tableNames: ['treatment_tooth_associations', 'treatments'] });
  });
});

describe('a payment of several transactions', () => {
  // The id is unknown so that a case can pass a number, which must not be accepted as a payment's
  // id.
  const head = (operation: AuditLogRow['operation'] = 'INSERT', id: unknown = 'pay') =>
    change(operation, 'payment_groups', { snapshot: { id, kind: 'patient_payment' } });
  // The merged snapshot comes after `given`, so a case can add columns without losing the link to
  // 'pay', or replace that link.
  const share = (given: Given = {}) =>
    change('INSERT', 'transactions', { ...given, snapshot: { payment_group_id: 'pay', ...given.snapshot } });

  it('has a headline, with its transactions below it', () => {
    const [first, second] = [share(), share()];
    const [group] = visibleAuditGroups(groupAuditRows([head(), first, second]));
    expect(group?.payment).toEqual({ id: 'pay', kind: 'patient_payment', operation: 'INSERT' });
    // With a payment recognised, its `payment_groups` row leaves the list, as the headline already
    // tells it.
    expect(group?.rows).toEqual([first, second]);
  });

  // Each case breaks one condition: a single head, an INSERT or DELETE, a transaction that points
  // to it, an id that is text, and a readable snapshot. In the fourth, 5 matches 5, yet the type
  // rules it out.
  it.each([
    ['two of them', [head(), head('INSERT', 'other'), share()]],
    ['an edited one', [head('UPDATE'), share()]],
    ['one without parts', [head(), share({ snapshot: { payment_group_id: 'other' } })]],
    ['one without an id', [head('INSERT', 5), share({ snapshot: { payment_group_id: 5 } })]],
    ['an older entry', [older(head()), share()]],
  ])('is not %s', (_, rows) => {
    expect(paymentOfGroup(rows)).toBeNull();
    // The same array comes back when no row is hidden, which is what later lets a group remain the
    // same object.
    expect(visibleAuditRows(rows)).toBe(rows);
  });

  it('names the patient and the payee if any of its transactions does', () => {
    const payee = { payee_organization_association_id: 'samer' };
    // The first share yields neither name: its patient's is empty and its member isn't listed. The
    // second supplies both, with the patient's id taken from the snapshot because the related
    // patient has none. The third comes too late, since the first name found is kept.
    const rows = [
      share({ snapshot: payee, related: { patient: { id: 'nameless', firstName: '' }, memberNames: {} } }),
      share({
        snapshot: { ...payee, patient_profile_id: 'p' },
        related: { patient: { lastName: 'الخطيب' }, memberNames: { samer: 'سامر عيد' } },
      }),
      share({ related: { patient: { id: 'late', firstName: 'ليان' } } }),
    ];
    const payment = { id: 'pay', kind: null, operation: 'INSERT' } as const;
    expect(paymentParties(rows, payment)).toEqual({
      patient: { id: 'p', name: 'الخطيب' },
      payeeName: 'سامر عيد',
    });
    // Without a payment no row counts as a share, so nothing is named even though the rows are the
    // same.
    expect(paymentParties(rows, null)).toEqual({ patient: null, payeeName: null });
  });
});

describe('money that was handed over in another currency than the price has', () => {
  const payout = { id: 'payout', currency: 'USD', preferred_display_currency: 'SYP' };
  // The amount's `transaction_id` equals the payout's id, which ties the two rows together and
  // hides the amount beside the transaction.
  const pounds = (operation: AuditLogRow['operation'], amount: number, given: object = {}) =>
    change(operation, 'transaction_other_currency_amounts', {
      snapshot: { transaction_id: 'payout', currency: 'SYP', amount, ...given },
    });
  const corrected = change('UPDATE', 'transactions', {
    snapshot: { ...payout, amount: 20 },
    diff: { amount: { before: 10, after: 20 } },
  });
  // Runs grouping and hiding together, so the amounts are still at hand when the transaction is
  // rewritten, though they no longer appear as rows.
  const tell = (...rows: AuditLogRow[]) => visibleAuditGroups(groupAuditRows(rows)).flatMap((group) => group.rows);

  it('is told as it was handed over', () => {
    // The correction arrives as a deleted 1180 and an inserted 2360 in SYP, which become before
    // and after. The EUR amount must not be told, as the payout prefers SYP.
    const write = [corrected, pounds('DELETE', 1180), pounds('INSERT', 2360), pounds('INSERT', 9, { currency: 'EUR' })];
    const [row, ...others] = tell(...write);
    expect(others).toEqual([]);
    expect(row?.metadata).toMatchObject({
      snapshot: { amount: 2360, currency: 'SYP' },
      diff: { amount: { before: 1180, after: 2360 } },
    });
    const paid = change('INSERT', 'transactions', { snapshot: { ...payout, amount: 10 } });
    // A new transaction has no earlier amount, so the inserted one is enough and only the snapshot
    // is checked.
    expect(tell(paid, pounds('INSERT', 1180))[0]?.metadata).toMatchObject({ snapshot: { amount: 1180 } });
  });

  // The stored amount went from 10 to 20, but only the new 2360 is known in SYP. With no earlier
  // amount for the diff, the row keeps its stored figures.
  it('is told as it is stored where the write does not say what was handed over', () =>
    expect(tell(corrected, pounds('INSERT', 2360))).toEqual([corrected]));
});

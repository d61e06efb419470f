/*
 * Checks how summarizeRows puts several changes of one write into words. The cases are short
 * tuples, which makeRow completes into rows about one default patient, so rows concern the same
 * person unless an entry brings its own `related`. The first group compares the worded counts, the
 * single test in the middle covers a write that was cut, and the last group checks which kind of
 * summary is chosen.
 */
import type { AuditLogRow } from '@quorvelane/domain/auditEntries';
import { expect, it } from 'vitest';
import { summarizeRows } from './summarizeRows';

const list = new Intl.ListFormat('ar', { type: 'conjunction' });
/**
 * `String` leaves counts as plain digits, while a real Arabic list formatter joins the texts, so
 * the expected strings contain its conjunctions.
 */
const options = { formatCount: String, joinTexts: (texts: string[]) => list.format(texts) };

const patient = { id: 'kareem', firstName: 'كريم', lastName: 'حدّاد' };
const someone = { id: 'layan', firstName: 'ليان', lastName: 'درويش' };

type Entry = [table: string, operation?: string, metadata?: object];
/**
 * The entry's metadata is spread last and not merged deeply: its `related` replaces the default
 * patient as a whole. The cast allows rows that lack the other columns.
 */
const makeRow = ([table_name, operation = 'INSERT', metadata = {}]: Entry) =>
  ({ table_name, operation, metadata: { v: 2, related: { patient }, ...metadata } }) as AuditLogRow;
const summarize = (entries: Entry[], isCut = false) => summarizeRows(entries.map(makeRow), { ...options, isCut });

const ofSomeoneElse = { related: { patient: someone } };
/**
 * Each patient gets an id from its index, so an import never counts as being about one patient.
 */
const imported = (count: number): Entry[] =>
  Array.from({ length: count }, (_, id) => [
    'patient_profiles',
    'INSERT',
    { related: { patient: { id: `${id}`, firstName: 'أبو جاد' } } },
  ]);
const payment = { snapshot: { kind: 'paid_by_patient_to_organization' } };
const archived = { ...ofSomeoneElse, diff: { archived_at: { before: null, after: '2026-12-01' } } };
/**
 * Stands for a label that the system made for an import. It must not be counted: 40 patients and
 * this label still give 40. The empty `related` takes the default patient away.
 */
const systemLabel = { snapshot: { created_by_system_for_purpose: 'import' }, related: {} };

// The counts are chosen for Arabic grammar: 40 and 100 take different forms of the noun, two is
// said by the dual without a digit, and one by the noun alone.
it.each<[string, Entry[], string[]]>([
  ['an import', [...imported(40), ['patient_profile_labels', 'INSERT', systemLabel]], ['added 40 مريضًا']],
  ['a large import', imported(100), ['added 100 مريض']],
  ['a few records of two kinds', [['chairs'], ['chairs'], ['labs', 'INSERT', ofSomeoneElse]], ['added كرسيّين ومخبرًا']],
  [
    'what was archived',
    [
      ['labs', 'UPDATE', archived],
      ['labs', 'UPDATE', archived],
    ],
    ['archived مخبرين'],
  ],
  [
    'money and what it was for',
    [
      ['transactions', 'INSERT', payment],
      ['treatments', 'UPDATE'],
    ],
    ['recorded دفعة', 'edited معالجة'],
  ],
])('counts %s', (_, entries, deeds) => {
  // Narrows the type before reading `deeds`. A summary of another kind gives `false`, which fails
  // the comparison.
  const summary = summarize(entries);
  expect(summary.kind === 'deeds' && summary.deeds.map(({ verb, things }) => `${verb} ${things}`)).toEqual(deeds);
});

it('says "more than" for an import of which the server left out entries', () =>
  expect(summarize(imported(300), true)).toMatchObject({ deeds: [{ verb: 'added', things: 'أكثر من 300 مريض' }] }));

// toMatchObject compares just the keys given, so a case states only what sets it apart. Two
// overrides for different users aren't `rights` but a count, whereas clinic hours stay
// `clinicHours` even with several members. In the last case four tables exceed the limit of three
// areas, so two are named and the rest become "others".
it.each<[Entry[], object]>([
  [
    [['lab_work_items'], ['treatments'], ['lab_work_items']],
    { kind: 'together', verb: 'added', tableName: 'treatments', others: 'عملين مخبريّين' },
  ],
  [
    [['patient_appointments'], ['patient_profiles']],
    { kind: 'together', tableName: 'patient_profiles', others: 'موعد' },
  ],
  [
    [
      ['transactions', 'INSERT', payment],
      ['transactions', 'INSERT', payment],
    ],
    { isPaidByPatient: true },
  ],
  [[['treatments'], ['treatments', 'INSERT', ofSomeoneElse]], { kind: 'deeds', about: null }],
  [[['patient_profiles'], ['patient_profile_labels', 'INSERT', systemLabel]], { kind: 'deeds', about: null }],
  [
    [
      ['treatment_type_steps', 'INSERT', { related: { treatmentType: { name: 'تبييض' } } }],
      ['treatment_type_steps', 'INSERT', { related: { treatmentType: { name: 'تبييض' } } }],
    ],
    { deeds: [{ verb: 'added', things: 'خطوتين' }], service: 'تبييض' },
  ],
  [[['permission_overrides', 'DELETE'], ['permission_overrides']], { kind: 'rights' }],
  [
    [
      ['user_organization_associations', 'INSERT', { snapshot: { user_id: 'huda', joined_using_invite_id: 'invite' } }],
      ['permission_overrides', 'INSERT', { snapshot: { user_id: 'huda' } }],
    ],
    { kind: 'joined' },
  ],
  [
    [
      ['permission_overrides', 'INSERT', { snapshot: { user_id: 'samer' } }],
      ['permission_overrides', 'INSERT', { snapshot: { user_id: 'rana' } }],
    ],
    { deeds: [{ verb: 'edited', things: 'صلاحيتين' }] },
  ],
  [[['member_work_schedules', 'DELETE'], ['member_work_schedules']], { kind: 'memberHours' }],
  [
    [
      ['organization_work_schedules', 'DELETE'],
      ['member_work_schedules', 'INSERT', { snapshot: { organization_association_id: 'samer' } }],
      ['member_work_schedules', 'INSERT', { snapshot: { organization_association_id: 'rana' } }],
    ],
    { kind: 'clinicHours' },
  ],
  [
    [
      ['treatments', 'UPDATE', { snapshot: { id: 'crown' } }],
      ['treatment_tooth_associations', 'DELETE', { snapshot: { id: 'tooth', treatment_id: 'crown' } }],
      ['treatment_label_associations', 'INSERT', { snapshot: { id: 'label', treatment_id: 'crown' } }],
    ],
    { kind: 'treatment' },
  ],
  [[['patient_profiles', 'UPDATE'], ['patient_phone_numbers']], { kind: 'patient' }],
  [[['patient_appointments', 'UPDATE'], ['patient_appointment_status_events']], { kind: 'statusWithReason' }],
  [
    [['chairs'], ['labs'], ['wallets'], ['todos', 'DELETE']],
    { kind: 'mixed', changes: '4 تغييرات', areas: 'الكراسي والمخابر وغيرها' },
  ],
])('recognises what several changes have in common: %j', (entries, summary) =>
  expect(summarize(entries)).toMatchObject(summary),
);

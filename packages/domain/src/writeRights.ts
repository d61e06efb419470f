/*
 * Works out which permissions one insert, update or deletion of a row needs. neededPermissions
 * picks the table's rule, tells the operation from which of before and after is given, and finds
 * the changed columns. It passes these to the rule with the caller's context. A rule that depends
 * on a parent row looks it up through read, so its answer follows the state that the caller
 * supplies. An empty answer means that no permission is needed, while undefined means that no
 * member may make the write. mayWrite then tests the answer against what a member holds.
 */
import {
  classifyTransaction,
  classifyTreatmentChild,
  treatmentBucket,
  treatmentFinancialsEditPermission,
} from './permissions.ts';
import type { StoredRow, TableName } from './tables.ts';

/**
 * Which permissions a member needs to write a row. The screens ask it before they offer a change, the server
 * before it takes one in.
 */

/** An insert has no `before`, a deletion no `after`. */
export type RowWrite<T extends TableName = TableName> = {
  table: T;
  before?: StoredRow<T>;
  after?: StoredRow<T>;
};

/**
 * Supplied by the caller. Without isNew, no parent counts as new, and the rules ask for the rights
 * on an existing one.
 */
export type WriteContext = {
  viewer: { userId: string; memberId: string };
  /** The row as it stands now, earlier changes of the same transaction included. */
  read<T extends TableName>(table: T, id: string): StoredRow<T> | undefined;
  /** Whether the same transaction added the row: what comes with a new row needs no more than the row itself. */
  isNew?(table: TableName, id: string): boolean;
};

/** All of these are needed; of a list within it, any one will do. */
export type NeededPermissions = readonly (string | readonly string[])[];

type Operation = 'insert' | 'update' | 'delete';

/**
 * What a rule gets to see: the caller's context, and what neededPermissions has derived from the
 * two rows.
 */
type Write<T extends TableName> = WriteContext & {
  operation: Operation;
  before?: StoredRow<T>;
  after?: StoredRow<T>;
  /** The row as it was and as it will be: a right is not gained by changing whose the row is. */
  versions: StoredRow<T>[];
  /** Whether an update changes no other columns than these. */
  changesOnly(...columns: (keyof StoredRow<T>)[]): boolean;
};

/** Undefined: the server alone writes such a row. */
type Rule<T extends TableName> = (write: Write<T>) => NeededPermissions | undefined;

/**
 * The verbs that end most permission names. The rights on payments say 'write' for an update
 * instead, so those rules don't take that verb from here.
 */
const ACTIONS = { insert: 'add', update: 'edit', delete: 'delete' } as const;

/**
 * The plain case, where the verb follows the operation: byResource('labs') gives ['labs.edit'] for
 * an update and ['labs.delete'] for a deletion.
 */
const byResource =
  (resource: string): Rule<TableName> =>
  ({ operation }) => [`${resource}.${ACTIONS[operation]}`];

/**
 * The same permission for all three operations, so even a deletion asks for the given one, such as
 * 'wallets.edit'.
 */
const always =
  (permission: string): Rule<TableName> =>
  () => [permission];

const ability = ({ on, action }: { on: string; action: string }) => `${on}.${action}`;

/**
 * A row without a member is nobody's own: null, undefined and an empty id all give false before
 * the comparison.
 */
const isOwn = (memberId: string | null | undefined, { viewer }: WriteContext) =>
  !!memberId && memberId === viewer.memberId;

/** Rows of the person, not of a clinic. */
const ownRow: Rule<TableName> = ({ operation, versions, viewer }) =>
  operation !== 'delete' && versions.every((row) => 'user_id' in row && row.user_id === viewer.userId) ? [] : undefined;

/**
 * Inserts and deletions are closed to members here; an update still has to name the viewer both
 * before and after.
 */
const ownRowUpdate: Rule<TableName> = (write) => (write.operation === 'update' ? ownRow(write) : undefined);

/** Parts of a patient's record: with a new patient they need only the right to add one. */
const partOfPatient: Rule<'patient_phone_numbers' | 'patient_profile_label_associations'> = ({ versions, isNew }) =>
  versions.map(({ patient_profile_id: id }) =>
    id && isNew?.('patient_profiles', id) ? 'patients.add' : 'patients.edit',
  );

/**
 * A missing id, a treatment that read doesn't find and one without an assigned member all end as
 * null for treatmentBucket.
 */
const bucketOf = (treatmentId: string | null, { read, viewer }: WriteContext) =>
  treatmentBucket(
    (treatmentId && read('treatments', treatmentId)?.assigned_organization_member_id) || null,
    viewer.memberId,
  );

/**
 * Judged by the treatment that each version names. Moving a note from an own treatment to a
 * colleague's therefore asks for the rights on both.
 */
const partOfTreatment =
  (shape: 'entity' | 'field'): Rule<'treatment_tooth_associations' | 'treatment_notes'> =>
  (write) =>
    write.versions.map((row) =>
      ability(classifyTreatmentChild({ op: write.operation, bucket: bucketOf(row.treatment_id, write), shape })),
    );

/**
 * An appointment without an assigned member counts as not own.
 */
const appointmentOf = (memberId: string | null, context: WriteContext) =>
  isOwn(memberId, context) ? 'own_appointments' : 'non_own_appointments';

const taskOf = (memberId: string | null | undefined, context: WriteContext) =>
  isOwn(memberId, context) ? 'own_tasks' : 'non_own_tasks';

/**
 * The right for one version of a payment. The operation comes as an argument because rows that
 * hang on a payment ask for another operation than their own.
 */
const moneyRight = (row: StoredRow<'transactions'>, op: Operation, context: WriteContext) => {
  // Nobody pays himself with the right to take money for his own treatments.
  if (row.kind === 'paid_by_organization_to_organization_member') {
    return `non_own_transactions.${op === 'update' ? 'write' : ACTIONS[op]}`;
  }
  // When no treatment is named or found, the assigned member goes to the classification as null.
  const treatment = row.treatment_id ? context.read('treatments', row.treatment_id) : undefined;
  return ability(
    classifyTransaction({
      op,
      treatmentId: row.treatment_id,
      treatmentAssignedMemberId: treatment?.assigned_organization_member_id ?? null,
      kind: row.kind,
      createdByMemberId: row.created_by_member_id,
      viewerMemberId: context.viewer.memberId,
    }),
  );
};

/**
 * The treatments rule guards these columns with a right of their own, apart from the right to edit
 * the treatment.
 */
const FINANCIAL_COLUMNS = [
  'amount',
  'currency',
  'assigned_organization_member_profit_share',
  'assigned_organization_member_expense_share',
] as const;

/** Written by the device that sends the file, which needs no more for it than the right to add the document. */
const UPLOAD_COLUMNS = [
  'upload_status',
  'upload_error',
  'num_retries',
  'upload_progress_percentage',
  'size_bytes',
  'thumbnail_base64',
  'thumbnail_mime_type',
  'thumbnail_width',
  'thumbnail_height',
  'thumbnail_generation_status',
] as const;

/**
 * Gives one entry for each version. The kind is looked at first, since transfers between wallets
 * have rights of their own: an update of one needs 'wallet_transfers.add', just as an insert does.
 */
const paymentGroup: Rule<'payment_groups'> = (write) => {
  const { operation, versions } = write;
  return versions.map(({ kind, created_by_member_id }) => {
    if (kind === 'wallet_transfer') return `wallet_transfers.${operation === 'delete' ? 'delete' : 'add'}`;
    if (operation === 'insert') {
      return kind === 'member_payout'
        ? 'non_own_transactions.add'
        : ['own_transactions.add', 'non_own_transactions.add', 'own_org_expenses.add'];
    }
    // Updates and deletions share what follows, so deleting a group takes the same right as
    // changing it. Own here means recorded by the viewer.
    const own = isOwn(created_by_member_id, write);
    if (kind === 'lab_payment') return own ? 'own_org_expenses.edit' : 'non_own_org_expenses.edit';
    return own && kind !== 'member_payout'
      ? ['own_transactions.write', 'non_own_transactions.write']
      : 'non_own_transactions.write';
  });
};

const formTemplateResource = (type: string | null | undefined) =>
  type === 'treatment' ? 'treatment_forms' : 'patient_intake_forms';

/**
 * A table without an entry gets undefined from neededPermissions, so no member can write it. A new
 * table stays closed to members until it has a rule here.
 */
const rules: { readonly [T in TableName]?: Rule<T> } = {
  patient_profiles: ({ operation, changesOnly }) => {
    if (operation === 'insert') return ['patients.add'];
    if (operation === 'delete') return undefined;
    // Archiving and restoring both change just this column, so both need 'patients.archive'.
    return [changesOnly('archived_at') ? 'patients.archive' : 'patients.edit'];
  },
  patient_phone_numbers: partOfPatient,
  patient_profile_label_associations: partOfPatient,
  // Labels that a contact import creates can also be added by someone who may only add patients:
  // the inner list is met by either right.
  patient_profile_labels: ({ operation, after }) =>
    operation === 'insert' && after?.created_by_system_for_purpose === 'contact_import'
      ? [['patient_labels.add', 'patients.add']]
      : [`patient_labels.${ACTIONS[operation]}`],

  // Cancelling and restoring have a right apart from editing. An update that crosses the cancelled
  // status in either direction needs it, and needs 'edit' as well once other columns change with
  // it.
  patient_appointments: (write) => {
    const { operation, before, after, versions, changesOnly } = write;
    // The default also steps in for an undefined argument, so isCancelled(before) would read the
    // new row on an insert. The operation is tested first, which keeps that from mattering.
    const isCancelled = (row = after) => row?.status === 'cancelled';
    const actions =
      operation === 'update' && isCancelled(before) !== isCancelled()
        ? changesOnly('status', 'canceled_at')
          ? ['cancel_or_restore']
          : ['cancel_or_restore', 'edit']
        : [ACTIONS[operation]];
    // Every version is combined with every action. Handing an own appointment to a colleague gives
    // 'own_appointments.edit' and 'non_own_appointments.edit', and both are needed.
    return versions.flatMap((row) =>
      actions.map((action) => `${appointmentOf(row.assigned_organization_member_id, write)}.${action}`),
    );
  },
  // Events can only be added. The right follows the member of the appointment as read finds it,
  // and an appointment that isn't found counts as not own.
  patient_appointment_status_events: (write) => {
    if (write.operation !== 'insert' || !write.after) return undefined;
    const { patient_appointment_id: id, from_status, to_status } = write.after;
    const appointment = id ? write.read('patient_appointments', id) : undefined;
    const resource = appointmentOf(appointment?.assigned_organization_member_id ?? null, write);
    // Either end of the step may be the cancelled one, so an event that records a restoring asks
    // for the same right as one that records a cancelling.
    return [`${resource}.${[from_status, to_status].includes('cancelled') ? 'cancel_or_restore' : 'edit'}`];
  },

  treatments: (write) => {
    const { operation, before, after, versions, changesOnly } = write;
    // One bucket for each version, so a treatment that changes hands is judged for its old and its
    // new member.
    const buckets = versions.map((row) => treatmentBucket(row.assigned_organization_member_id, write.viewer.memberId));
    const needed = buckets.map((bucket) => ability(classifyTreatmentChild({ op: operation, bucket, shape: 'entity' })));
    const financials = buckets.map((bucket) => ability(treatmentFinancialsEditPermission(bucket)));
    // Inserts and deletions stop here with the plain rights, and so does an update that leaves the
    // amounts and shares as they were.
    if (!before || !after || FINANCIAL_COLUMNS.every((column) => before[column] === after[column])) return needed;
    // A change of amounts alone needs only the financial right; mixed with other columns, it needs
    // both kinds.
    return changesOnly(...FINANCIAL_COLUMNS) ? financials : [...needed, ...financials];
  },
  treatment_tooth_associations: partOfTreatment('field'),
  treatment_label_associations: partOfTreatment('field'),
  treatment_notes: partOfTreatment('entity'),
  // Adding, changing and removing a discount all take the right to edit the treatment's
  // financials.
  treatment_discounts: (write) =>
    write.versions.map((row) => ability(treatmentFinancialsEditPermission(bucketOf(row.treatment_id, write)))),
  // An insert needs the right to add an entity and the right to add a field to the same treatment.
  // The fallbacks to an empty list are there for the type, as a rule may return undefined.
  lab_work_items: (write) => [
    ...(partOfTreatment('entity')(write) ?? []),
    ...(write.operation === 'insert' ? (partOfTreatment('field')(write) ?? []) : []),
  ],
  // The amount's own operation plays no part. Each version gives one pair, and either right of the
  // pair, to update or to delete the lab work, will do.
  lab_work_item_other_currency_amounts: (write) =>
    write.versions.map(({ lab_work_item_id: id }) => {
      // Two steps lead to the bucket: from the amount to its lab work item, and from there to the
      // treatment. A gap in either step gives null.
      const bucket = bucketOf((id && write.read('lab_work_items', id)?.treatment_id) || null, write);
      return (['update', 'delete'] as const).map((op) =>
        ability(classifyTreatmentChild({ op, bucket, shape: 'entity' })),
      );
    }),

  transactions: (write) => {
    const { operation, before, after, versions, changesOnly } = write;
    // A payment that moves from one treatment to another is judged for both, with the same
    // operation.
    const needed = versions.map((row) => moneyRight(row, operation, write));
    // Whoever deletes a wallet sends its money to the default one, whoever recorded it.
    const leavesWallet = before?.wallet_id && after && !after.wallet_id && changesOnly('wallet_id');
    // Each permission becomes a pair, so 'wallets.delete' can stand in for every one of them. This
    // holds only while no column but the wallet changes, or that right would open the whole
    // payment to edits.
    return leavesWallet ? needed.map((permission) => [permission, 'wallets.delete']) : needed;
  },
  // Such an amount has no right of its own and borrows that of its payment.
  transaction_other_currency_amounts: (write) =>
    write.versions.map(({ transaction_id: id }) => {
      const parent = id ? write.read('transactions', id) : undefined;
      // Without a payment to judge by, the right for other people's payments is asked.
      if (!id || !parent) return 'non_own_transactions.write';
      // The amount arrived together with its payment, so the right to add the payment covers it.
      if (write.isNew?.('transactions', id)) return moneyRight(parent, 'insert', write);
      // A nested pair: whoever may update or delete the payment may write its amounts.
      return [moneyRight(parent, 'update', write), moneyRight(parent, 'delete', write)];
    }),
  payment_groups: paymentGroup,

  wallets: byResource('wallets'),
  default_wallet_names: always('wallets.edit'),
  expense_categories: byResource('expense_categories'),
  chairs: byResource('chairs'),
  treatment_labels: byResource('treatment_labels'),

  treatment_types: byResource('treatment_types'),
  treatment_type_organization_customizations: byResource('treatment_types'),
  // A new category can come up while a type is added or edited, so either right is enough.
  treatment_type_categories: ({ operation }) =>
    operation === 'insert'
      ? [['treatment_types.add', 'treatment_types.edit']]
      : [`treatment_types.${ACTIONS[operation]}`],
  // The steps of a customization added in the same transaction need only the right to add; those
  // of an existing one count as edits of it.
  treatment_type_steps: ({ versions, isNew }) =>
    versions.map(({ treatment_type_organization_customizations_id: id }) =>
      id && isNew?.('treatment_type_organization_customizations', id) ? 'treatment_types.add' : 'treatment_types.edit',
    ),

  labs: byResource('labs'),
  lab_services: byResource('labs'),
  lab_service_categories: ({ operation }) =>
    operation === 'insert' ? [['labs.add', 'labs.edit']] : [`labs.${ACTIONS[operation]}`],

  todos: (write) => {
    const { operation, versions, changesOnly } = write;
    // One drag may renumber the whole list.
    if (operation === 'update' && changesOnly('order_key')) return [['own_tasks.edit', 'non_own_tasks.edit']];
    // Giving an own task to a colleague yields an entry for each of the two members, and both must
    // be met.
    return versions.map((row) => `${taskOf(row.assigned_organization_member_id, write)}.${ACTIONS[operation]}`);
  },
  // Adding, changing or removing a reminder is an edit of its task. A task that isn't found counts
  // as not own.
  todo_reminders: (write) =>
    write.versions.map(({ todo_id: id }) => {
      const task = id ? write.read('todos', id) : undefined;
      return `${taskOf(task?.assigned_organization_member_id, write)}.edit`;
    }),

  organization_preferences: always('organization_settings.edit'),
  organization_work_schedules: always('organization_settings.edit'),
  // The association id is compared with the viewer's member id, so members' own schedules fall
  // under their own appointments.
  member_work_schedules: (write) =>
    write.versions.map((row) => `${appointmentOf(row.organization_association_id, write)}.edit`),
  // To take a closure back destroys nothing: it needs no right to delete appointments.
  member_blocked_times: (write) =>
    write.versions.map(
      (row) => `${appointmentOf(row.member_id, write)}.${write.operation === 'insert' ? 'add' : 'edit'}`,
    ),
  // One write of these preferences needs both 'add' and 'edit' for the member's appointments,
  // whatever the operation.
  member_scheduling_preferences: (write) =>
    write.versions.flatMap((row) =>
      ['add', 'edit'].map((action) => `${appointmentOf(row.member_id, write)}.${action}`),
    ),

  patient_documents: (write) => {
    const { versions, changesOnly } = write;
    // Progress reports of an upload count as part of adding the document. One more changed column
    // outside the list makes it an ordinary update.
    const op = write.operation === 'update' && changesOnly(...UPLOAD_COLUMNS) ? 'insert' : write.operation;
    // The empty list vanishes in flatMap, so a document without a treatment needs no more than
    // 'patients.edit'.
    const treatments = versions.flatMap((row) => row.treatment_id ?? []);
    return [
      'patients.edit',
      ...treatments.map((id) => ability(classifyTreatmentChild({ op, bucket: bucketOf(id, write), shape: 'entity' }))),
    ];
  },
  // A file belongs to an organization or to a person. Personal files are open to their owner
  // without any permission; an update that moves a file from one side to the other fits neither
  // test and is closed to members.
  files: ({ versions, viewer }) => {
    if (versions.every((row) => row.organization_id)) return ['patients.edit'];
    return versions.every((row) => !row.organization_id && row.owner_user_id === viewer.userId) ? [] : undefined;
  },
  filled_forms: always('patients.edit'),
  form_templates: ({ operation, before, after, versions }) => {
    // Archiving a template takes the right to delete it, while restoring one is an ordinary edit.
    const archives = operation === 'update' && !before?.archived_at && after?.archived_at;
    const action = archives ? 'delete' : ACTIONS[operation];
    return versions.map((row) => `${formTemplateResource(row.type)}.${action}`);
  },
  // Versions can be added but not changed or deleted by members. The first version of a template
  // from the same transaction needs 'add', a later one 'edit'.
  form_template_versions: ({ operation, after, read, isNew }) => {
    const id = after?.form_template_id;
    if (operation !== 'insert' || !id) return undefined;
    return [
      `${formTemplateResource(read('form_templates', id)?.type)}.${isNew?.('form_templates', id) ? 'add' : 'edit'}`,
    ];
  },

  user_profiles: ownRow,
  user_preferences: ownRow,
  member_availability_sharing: ownRow,
  tip_views: ownRow,
  user_external_calendars: ownRowUpdate,
};

/**
 * The permissions that the write needs, or undefined when no member may make it: such rows are the server's.
 *
 *     neededPermissions({ table: 'chairs', after: chair }, context) // ['chairs.add']
 */
export const neededPermissions = <T extends TableName>(
  { table, before, after }: RowWrite<T>,
  context: WriteContext,
): NeededPermissions | undefined => {
  const rule = rules[table] as Rule<T> | undefined;
  // Null and undefined count as the same, so a column that was absent and is now null hasn't
  // changed. Only the columns of the new row are compared.
  const changed = new Set<unknown>(
    before && after
      ? (Object.keys(after) as (keyof StoredRow<T>)[]).filter(
          (name) => (before[name] ?? null) !== (after[name] ?? null),
        )
      : [],
  );
  // Otherwise a new timestamp would make every changesOnly test fail, and archiving a patient
  // would ask for 'patients.edit'.
  changed.delete('updated_at');
  const needed = rule?.({
    ...context,
    operation: !before ? 'insert' : after ? 'update' : 'delete',
    before,
    after,
    versions: [before, after].filter((row) => row !== undefined),
    // An update without changes must answer false: every is true for an empty set, and such an
    // update would pass as archiving, upload progress and more at once.
    changesOnly: (...columns) => changed.size > 0 && [...changed].every((name) => columns.includes(name as never)),
  });
  // Drops repeats, which are common because both versions often give the same entry: two times
  // 'own_tasks.edit' becomes one. Lists are compared by their joined text, as two equal arrays
  // would otherwise be different keys.
  return needed && [...new Map(needed.map((permission) => [String(permission), permission])).values()];
};

/** Whether a member who holds what `may` says can make the write. */
export const mayWrite = <T extends TableName>(
  write: RowWrite<T>,
  context: WriteContext,
  may: (permission: string) => boolean,
): boolean =>
  neededPermissions(write, context)?.every((needed) =>
    typeof needed === 'string' ? may(needed) : needed.some((permission) => may(permission)),
  ) ?? false;

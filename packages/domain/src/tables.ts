import type { EnumName } from './enums.ts';

/*
 * Every table of a clinic's data, described once for the device's database, the upload checks, the sync
 * stream, the rights and the change history. A column that is not here does not exist for any of them.
 */

/**
 * How a value is written and checked. On the device and in the server's tables a `boolean` is 1 or 0, a
 * `list` and a `record` are JSON text; `document` is JSON that comes back as the very text that was sent.
 */
export type ColumnKind =
  'text' | 'integer' | 'real' | 'boolean' | 'list' | 'record' | 'document' | 'instant' | 'date' | 'time';

export type Column = {
  readonly kind: ColumnKind;
  /** A foreign key: the table that this column refers to. The row must be one of the same clinic. */
  readonly to?: string;
  /** The enumeration that holds the allowed values (of a list: of its items). */
  readonly values?: EnumName;
  /** Never put into the change history, which more people may read. */
  readonly secret?: true;
  /** Stays on the server: on the devices it is always null. */
  readonly withheld?: true;
  /** What a treatment costs and who earns by it: hidden from some who may read the treatment. */
  readonly price?: true;
  /**
   * What devices can't write into the column.
   * - `server`: only the server changes it; an upload that does is refused;
   * - `added`: when the row was added. It never changes, and a new row's must be believable;
   * - `past`: when something was done: a time that is still to come becomes that of its arrival;
   * - `author`: the member who added the row, whatever the device says;
   * - `filled`: it may change, but never become empty;
   * - `arrival`: how an upload stands; only the server says that it has succeeded.
   * With all but the first, the server puts its own value in the place of the device's, and takes the rest of the row.
   */
  readonly guard?: 'server' | 'added' | 'past' | 'author' | 'filled' | 'arrival';
  /** Money and shares of it: never below 0, since who pays whom follows from the row's kind. */
  readonly isAmount?: true;
  /** A part of the whole, which is 1. */
  readonly isShare?: true;
  /** May exceed `MAX_TEXT_LENGTH`, since nobody typed it: a picture, or what came with an imported file. */
  readonly isLong?: true;
  /** A date as somebody's papers have it, which may be 31 February. */
  readonly isFromPapers?: true;
};

/** How many characters somebody may type into a text: some pages. */
export const MAX_TEXT_LENGTH = 10_000;
/** And how many any other value may have: a million, far above the longest questionnaire or thumbnail. */
export const MAX_VALUE_LENGTH = 1_000_000;

/** Above this, cents are no longer exact, and sums could become infinite. */
export const MAX_AMOUNT = Number.MAX_SAFE_INTEGER / 100;

/**
 * Columns that mean something only together. If two devices each sent only what they changed, 90 dollars and 1,300,000
 * pounds could become 90 pounds, so whoever changes one of them sends both.
 */
export const MONEY_PAIRS = [
  ['amount', 'currency'],
  ['default_amount', 'default_currency'],
] as const;

/**
 * Who may have a row on the device.
 * - `everyone`: every signed-in user; `user`: only the user named in `user_id`;
 * - `members`: every active member of the row's clinic;
 * - `colleagues`: the user named in `user_id` and all who share a clinic with them; of calendars, only of those that
 *   are shared;
 * - a permission such as `patients.view`: members who hold it, or one of several joined by "+";
 * - `treatments`, `prices`, `appointments`, `transactions`, `tasks`: by whose row it is (see `readRights.ts`);
 * - `payments`: who may have one of the payment's rows;
 * - `files`: the clinic's members, or without a clinic the owner and their colleagues.
 */
export type ReadRight =
  | 'everyone'
  | 'user'
  | 'members'
  | 'colleagues'
  | 'treatments'
  | 'prices'
  | 'appointments'
  | 'transactions'
  | 'payments'
  | 'tasks'
  | 'files'
  | `${string}.${string}`;

export type Table = {
  readonly columns: Readonly<Record<string, Column>>;
  /**
   * For the queries on the device. On big tables the clinic never comes first: SQLite takes "this clinic" for a rare
   * value, prefers such an index to every better one, and reads all that the clinic has.
   */
  readonly indexes?: Readonly<Record<string, readonly string[]>>;
  /** Kept on the device: never uploaded, unknown to the server. */
  readonly localOnly?: true;
  /** The columns that lead to the row's clinic, tried in order: `organization_id`, or a row that has one. */
  readonly clinicBy?: readonly string[];
  readonly read: ReadRight;
  /**
   * Order of the first download: 1 opens the application, 2 is this year with the treatments of all years, 3 the past, 4
   * has pictures in its rows.
   */
  readonly priority: 1 | 2 | 3 | 4;
  /**
   * New rows are downloaded first, by this column or the row that it names; past years of priority 2 come last. A large
   * table needs it in any case: a device stores neighbouring rows much faster than the same number from all years.
   */
  readonly datedBy?: string;
  /** Rows without a clinic are everybody's: what the service offers to all clinics. */
  readonly shared?: true;
  /**
   * A unique key: at most one row for each value of these columns. A second insert is merged into the first (an
   * upsert).
   */
  readonly oneFor?: readonly string[];
  /**
   * All rows with the same value of this column belong together, like a week of hours: each save replaces all of them.
   */
  readonly wholeFor?: string;
};

const text = { kind: 'text' } as const;
const integer = { kind: 'integer' } as const;
const real = { kind: 'real' } as const;
const boolean = { kind: 'boolean' } as const;
const list = { kind: 'list' } as const;
const record = { kind: 'record' } as const;
const document = { kind: 'document' } as const;
const instant = { kind: 'instant' } as const;
const date = { kind: 'date' } as const;
const time = { kind: 'time' } as const;
const to = <T extends string>(table: T) => ({ kind: 'text', to: table }) as const;
const oneOf = <E extends EnumName>(values: E) => ({ kind: 'text', values }) as const;
const manyOf = <E extends EnumName>(values: E) => ({ kind: 'list', values }) as const;
const secret = { kind: 'text', secret: true } as const;

/** What a clinic said of itself when it was opened, and no screen shows. */
const noted = { kind: 'text', withheld: true } as const;

const longText = { kind: 'text', isLong: true } as const;
const amount = { kind: 'real', isAmount: true } as const;
const share = { ...amount, isShare: true } as const;
const author = { kind: 'text', to: 'user_organization_associations', guard: 'author' } as const;

const uploadStatus = { ...oneOf('progress_status'), guard: 'arrival' } as const;

const added = { created_at: { kind: 'instant', guard: 'added' } } as const;
const past = { kind: 'instant', guard: 'past' } as const;
const times = { ...added, updated_at: past } as const;
const clinic = { organization_id: to('organizations') } as const;
const money = { amount, currency: oneOf('Currency') } as const;
const byClinic = ['organization_id'] as const;

const table = <const T extends Table>(description: T) => description;

/** An amount of a row in the clinic's other currencies; made by the server. */
const otherCurrencyAmounts = <const P extends string, const O extends string, const R extends ReadRight>(
  parent: P,
  parentId: O,
  read: R,
  priority: 1 | 2 | 3,
  datedBy?: O,
) =>
  table({
    columns: { [parentId]: to(parent), ...money, ...times } as Record<O, { kind: 'text'; to: P }> &
      typeof money &
      typeof times,
    indexes: { row: [parentId, 'currency', 'amount', 'updated_at'] },
    clinicBy: [parentId],
    read,
    priority,
    ...(datedBy ? { datedBy } : {}),
    oneFor: [parentId, 'currency'],
  });

export const tables = {
  treatment_types_translations: table({
    columns: { treatment_type_id: to('treatment_types'), ...clinic, locale: oneOf('Locale'), name: text, ...times },
    indexes: { type: ['treatment_type_id', 'locale'] },
    clinicBy: ['organization_id', 'treatment_type_id'],
    shared: true,
    read: 'members',
    priority: 1,
  }),
  treatment_types: table({
    columns: { name: text, ...clinic, restrictions: manyOf('treatments_restrictions'), ...times },
    clinicBy: byClinic,
    shared: true,
    read: 'members',
    priority: 1,
  }),
  user_profiles: table({
    columns: {
      user_id: text,
      first_name: text,
      last_name: text,
      gender: oneOf('user_gender'),
      title: oneOf('user_title'),
      avatar_file_id: to('files'),
      ...times,
    },
    indexes: { user: ['user_id'] },
    read: 'colleagues',
    priority: 1,
    oneFor: ['user_id'],
  }),
  organizations: table({
    columns: {
      name: text,
      country: oneOf('country_code'),
      city: text,
      latitude: real,
      longitude: real,
      location_source: text,
      timezone: text,
      locale: oneOf('Locale'),
      show_public_treatment_types: boolean,
      simulation: oneOf('organization_simulation'),
      deletion_scheduled_for: instant,
      banned_at: instant,
      description: noted,
      address_line: noted,
      altitude: { ...real, withheld: true },
      ...times,
    },
    read: 'members',
    priority: 1,
  }),
  user_organization_associations: table({
    columns: {
      user_id: text,
      ...clinic,
      roles: manyOf('user_organization_roles'),
      disabled_at: instant,
      joined_using_invite_id: to('user_organization_invites'),
      ...times,
    },
    indexes: { user: ['user_id', 'organization_id'], clinic: ['organization_id'] },
    clinicBy: byClinic,
    read: 'members',
    priority: 1,
    oneFor: ['user_id', 'organization_id'],
  }),
  user_organization_invites: table({
    columns: {
      ...clinic,
      inviter_user_id: text,
      invited_email: text,
      invited_phone: text,
      invited_name: text,
      invited_title: oneOf('user_title'),
      /** "male" or "female", unlike the genders of people and patients. */
      invited_gender: text,
      roles: manyOf('user_organization_roles'),
      status: oneOf('user_organization_invite_status'),
      status_updated_at: instant,
      // Whoever reads an admin's code from a device's storage could join as an admin.
      code: { ...secret, withheld: true },
      code_expires_at: instant,
      expires_at: instant,
      metadata: record,
      ...times,
    },
    indexes: { clinic: ['organization_id', 'created_at'] },
    clinicBy: byClinic,
    read: 'team_members.read',
    priority: 2,
  }),
  resolved_permissions: table({
    columns: { user_id: text, ...clinic, resource: text, action: text },
    indexes: { user: ['user_id', 'organization_id'] },
    clinicBy: byClinic,
    read: 'user',
    priority: 1,
  }),
  resolved_platform_permissions: table({
    columns: { user_id: text, resource: text, action: text },
    indexes: { user: ['user_id'] },
    read: 'user',
    priority: 1,
  }),
  ai_suggestion_runs: table({
    columns: { ...clinic, kind: text, status: oneOf('progress_status'), created_by_member_id: text, ...times },
    clinicBy: byClinic,
    read: 'members',
    priority: 3,
  }),
  patient_appointment_reminder_sends: table({
    columns: {
      ...clinic,
      patient_appointment_id: to('patient_appointments'),
      patient_profile_id: to('patient_profiles'),
      channel: text,
      template: text,
      status: text,
      error: text,
      sent_at: instant,
      ...times,
    },
    indexes: { appointment: ['patient_appointment_id'], patient: ['patient_profile_id'] },
    clinicBy: ['organization_id', 'patient_appointment_id', 'patient_profile_id'],
    read: 'patients.view',
    priority: 3,
  }),
  backup_records: table({
    columns: {
      ...clinic,
      status: oneOf('progress_status'),
      destination_type: oneOf('backup_destination_type'),
      trigger_type: oneOf('backup_trigger_type'),
      download_available: boolean,
      table_count: integer,
      total_rows: integer,
      ...times,
    },
    indexes: { clinic: ['organization_id', 'created_at'] },
    clinicBy: byClinic,
    read: 'org_backups.read',
    priority: 3,
  }),
  member_availability_sharing: table({
    columns: { user_id: text, enabled: boolean, ...times },
    indexes: { user: ['user_id'] },
    read: 'user',
    priority: 1,
    oneFor: ['user_id'],
  }),
  member_work_schedules: table({
    columns: {
      organization_association_id: to('user_organization_associations'),
      user_id: text,
      day_of_week: oneOf('day_of_week'),
      starts_at: time,
      ends_at: time,
      ...times,
    },
    indexes: { member: ['organization_association_id'], user: ['user_id'] },
    clinicBy: ['organization_association_id'],
    read: 'members',
    priority: 1,
    wholeFor: 'organization_association_id',
  }),
  organization_work_schedules: table({
    columns: { ...clinic, day_of_week: oneOf('day_of_week'), starts_at: time, ends_at: time, ...times },
    indexes: { clinic: ['organization_id'] },
    clinicBy: byClinic,
    read: 'members',
    priority: 1,
    wholeFor: 'organization_id',
  }),
  todos: table({
    columns: {
      ...clinic,
      description: text,
      notes: text,
      assigned_organization_member_id: to('user_organization_associations'),
      created_by_organization_member_id: author,
      due_at: instant,
      due_date: date,
      due_is_all_day: boolean,
      completed_at: past,
      order_key: text,
      ...times,
    },
    indexes: { order: ['organization_id', 'order_key'], due: ['organization_id', 'due_at'] },
    clinicBy: byClinic,
    read: 'tasks',
    priority: 2,
  }),
  todo_reminders: table({
    columns: { todo_id: to('todos'), remind_at: instant, is_all_day: boolean, ...times },
    indexes: { todo: ['todo_id'] },
    clinicBy: ['todo_id'],
    read: 'tasks',
    priority: 2,
  }),
  member_blocked_times: table({
    columns: {
      ...clinic,
      member_id: to('user_organization_associations'),
      starts_at: instant,
      ends_at: instant,
      start_date: date,
      end_date: date,
      reason: text,
      ...times,
    },
    indexes: { starts: ['organization_id', 'starts_at'] },
    clinicBy: byClinic,
    read: 'members',
    priority: 2,
  }),
  member_scheduling_preferences: table({
    columns: {
      ...clinic,
      member_id: to('user_organization_associations'),
      preferred_day_period: oneOf('day_period'),
      ...times,
    },
    indexes: { member: ['member_id'] },
    clinicBy: byClinic,
    read: 'members',
    priority: 1,
    oneFor: ['member_id'],
  }),
  patient_profiles: table({
    columns: {
      ...clinic,
      org_local_id: longText,
      user_id: { kind: 'text', guard: 'server' },
      first_name: { ...longText, guard: 'filled' },
      last_name: longText,
      gender: oneOf('user_gender'),
      date_of_birth: { kind: 'date', isFromPapers: true },
      email: longText,
      address: longText,
      note: longText,
      preferred_day_period: oneOf('day_period'),
      agreed_to_reminders_at: instant,
      reminders_opted_out_at: { kind: 'instant', guard: 'server' },
      archived_at: instant,
      ...times,
    },
    indexes: {
      name: ['first_name', 'last_name', 'organization_id'],
      updated: ['updated_at', 'created_at', 'organization_id', 'archived_at'],
      created: ['created_at', 'organization_id', 'archived_at'],
    },
    clinicBy: byClinic,
    read: 'patients.view',
    priority: 1,
    datedBy: 'created_at',
  }),
  patient_phone_numbers: table({
    columns: { patient_profile_id: to('patient_profiles'), value: longText, order_key: text, ...times },
    indexes: { patient: ['patient_profile_id', 'order_key'], value: ['value'] },
    clinicBy: ['patient_profile_id'],
    read: 'patients.view',
    priority: 1,
    datedBy: 'patient_profile_id',
    oneFor: ['patient_profile_id', 'value'],
  }),
  patient_profile_labels: table({
    columns: { ...clinic, label: text, hex_color: text, created_by_system_for_purpose: text, ...times },
    clinicBy: byClinic,
    read: 'members',
    priority: 1,
  }),
  patient_profile_label_associations: table({
    columns: {
      patient_profile_id: to('patient_profiles'),
      patient_profile_label_id: to('patient_profile_labels'),
      ...times,
    },
    indexes: { patient: ['patient_profile_id'], label: ['patient_profile_label_id'] },
    clinicBy: ['patient_profile_id'],
    read: 'patients.view',
    priority: 1,
    datedBy: 'patient_profile_id',
    oneFor: ['patient_profile_id', 'patient_profile_label_id'],
  }),
  patient_appointments: table({
    columns: {
      patient_profile_id: to('patient_profiles'),
      treatment_id: to('treatments'),
      treatment_type_step_id: to('treatment_type_steps'),
      starts_at: instant,
      ends_at: instant,
      status: text,
      canceled_at: instant,
      notes: text,
      assigned_organization_member_id: to('user_organization_associations'),
      assigned_chair_id: to('chairs'),
      ...times,
    },
    indexes: {
      starts: ['starts_at', 'ends_at', 'assigned_chair_id', 'assigned_organization_member_id'],
      patient: ['patient_profile_id', 'starts_at'],
      doctor: ['assigned_organization_member_id', 'patient_profile_id'],
      treatment: ['treatment_id'],
    },
    clinicBy: ['patient_profile_id', 'assigned_organization_member_id'],
    read: 'appointments',
    priority: 2,
    datedBy: 'starts_at',
  }),
  patient_appointment_status_events: table({
    columns: {
      patient_appointment_id: to('patient_appointments'),
      from_status: text,
      to_status: text,
      reason: text,
      changed_by_member_id: author,
      ...added,
    },
    indexes: { appointment: ['patient_appointment_id', 'created_at'] },
    clinicBy: ['patient_appointment_id', 'changed_by_member_id'],
    read: 'appointments',
    priority: 3,
    datedBy: 'patient_appointment_id',
  }),
  payment_groups: table({
    columns: {
      ...clinic,
      kind: oneOf('payment_group_kind'),
      notes: text,
      created_by_member_id: author,
      ...times,
    },
    clinicBy: byClinic,
    read: 'payments',
    priority: 2,
    datedBy: 'created_at',
  }),
  transactions: table({
    columns: {
      ...clinic,
      kind: oneOf('transaction_kind'),
      ...money,
      preferred_display_currency: oneOf('Currency'),
      paid_at: instant,
      due_at: instant,
      notes: text,
      patient_profile_id: to('patient_profiles'),
      treatment_id: to('treatments'),
      lab_work_item_id: to('lab_work_items'),
      expense_category_id: to('expense_categories'),
      payee_organization_association_id: to('user_organization_associations'),
      payment_group_id: to('payment_groups'),
      transfer_group_id: text,
      wallet_id: to('wallets'),
      created_by_member_id: author,
      ...times,
    },
    indexes: {
      patient: ['patient_profile_id', 'kind', 'paid_at', 'currency', 'amount'],
      created: ['created_at', 'organization_id'],
      treatment: ['treatment_id', 'kind', 'paid_at', 'amount', 'currency', 'payee_organization_association_id'],
      payment_group: ['payment_group_id'],
      transfer_group: ['transfer_group_id'],
      lab_work_item: ['lab_work_item_id'],
      payee: ['payee_organization_association_id'],
      wallet: ['wallet_id'],
    },
    clinicBy: byClinic,
    read: 'transactions',
    priority: 2,
    datedBy: 'paid_at',
  }),
  treatments: table({
    columns: {
      patient_profile_id: to('patient_profiles'),
      treatment_type_id: to('treatment_types'),
      amount: { ...amount, price: true },
      currency: { ...oneOf('Currency'), price: true },
      starts_at: instant,
      ends_at: instant,
      notes: text,
      assigned_organization_member_id: to('user_organization_associations'),
      assigned_organization_member_profit_share: { ...share, price: true },
      assigned_organization_member_expense_share: { ...share, price: true },
      ...times,
    },
    indexes: {
      patient: ['patient_profile_id', 'currency', 'amount'],
      ends: ['patient_profile_id', 'ends_at'],
      doctor: ['assigned_organization_member_id', 'patient_profile_id', 'starts_at', 'created_at'],
    },
    clinicBy: ['patient_profile_id', 'assigned_organization_member_id'],
    read: 'prices',
    priority: 2,
    datedBy: 'created_at',
  }),
  treatment_labels: table({
    columns: { ...clinic, label: text, hex_color: text, created_by_system_for_purpose: text, ...times },
    clinicBy: byClinic,
    read: 'members',
    priority: 1,
  }),
  treatment_label_associations: table({
    columns: { treatment_id: to('treatments'), treatment_label_id: to('treatment_labels'), ...times },
    indexes: { treatment: ['treatment_id'], label: ['treatment_label_id', 'treatment_id'] },
    clinicBy: ['treatment_id'],
    read: 'treatments',
    priority: 2,
    datedBy: 'treatment_id',
    oneFor: ['treatment_id', 'treatment_label_id'],
  }),
  treatment_tooth_associations: table({
    columns: { treatment_id: to('treatments'), tooth_id: oneOf('ToothId'), ...times },
    indexes: { treatment: ['treatment_id', 'tooth_id'] },
    clinicBy: ['treatment_id'],
    read: 'treatments',
    priority: 2,
    datedBy: 'treatment_id',
    oneFor: ['treatment_id', 'tooth_id'],
  }),
  treatment_notes: table({
    columns: {
      treatment_id: to('treatments'),
      body: text,
      created_by_member_id: author,
      ...times,
    },
    indexes: { treatment: ['treatment_id', 'created_at'] },
    clinicBy: ['treatment_id'],
    read: 'treatments',
    priority: 2,
    datedBy: 'treatment_id',
  }),
  treatment_type_categories: table({
    columns: { ...clinic, name: text, ...times },
    clinicBy: byClinic,
    read: 'members',
    priority: 1,
  }),
  expense_categories: table({
    columns: { ...clinic, name: text, hex_color: text, ...times },
    clinicBy: byClinic,
    read: 'members',
    priority: 1,
  }),
  wallets: table({
    columns: {
      ...clinic,
      name: text,
      kind: oneOf('wallet_kind'),
      currency: oneOf('Currency'),
      sort_order: integer,
      archived_at: instant,
      created_by_member_id: author,
      ...times,
    },
    clinicBy: byClinic,
    read: 'members',
    priority: 2,
  }),
  default_wallet_names: table({
    columns: { ...clinic, currency: oneOf('Currency'), name: text, ...times },
    clinicBy: byClinic,
    read: 'members',
    priority: 2,
    oneFor: ['organization_id', 'currency'],
  }),
  wallet_bank_details: table({
    columns: {
      wallet_id: to('wallets'),
      bank_name: text,
      account_holder: text,
      account_number: secret,
      iban: secret,
      ...times,
    },
    indexes: { wallet: ['wallet_id'] },
    clinicBy: ['wallet_id'],
    read: 'wallets.read_extra',
    priority: 3,
  }),
  chairs: table({
    columns: { ...clinic, name: text, hex_color: text, archived_at: instant, ...times },
    clinicBy: byClinic,
    read: 'members',
    priority: 1,
  }),
  treatment_type_organization_customizations: table({
    columns: {
      ...clinic,
      treatment_type_id: to('treatment_types'),
      name: text,
      description: text,
      category_id: to('treatment_type_categories'),
      ...money,
      unit: oneOf('pricing_unit'),
      default_duration_minutes: integer,
      archived: boolean,
      ...times,
    },
    indexes: { type: ['treatment_type_id', 'organization_id'] },
    clinicBy: byClinic,
    read: 'members',
    priority: 1,
    oneFor: ['organization_id', 'treatment_type_id'],
  }),
  treatment_discounts: table({
    columns: { treatment_id: to('treatments'), type: oneOf('DiscountType'), value: amount, reason: text, ...times },
    indexes: { treatment: ['treatment_id'] },
    clinicBy: ['treatment_id'],
    read: 'prices',
    priority: 2,
    datedBy: 'treatment_id',
  }),
  treatment_type_steps: table({
    columns: {
      treatment_type_organization_customizations_id: to('treatment_type_organization_customizations'),
      name: text,
      description: text,
      default_duration_minutes: integer,
      sort_order: integer,
      ...times,
    },
    indexes: { type: ['treatment_type_organization_customizations_id', 'sort_order'] },
    clinicBy: ['treatment_type_organization_customizations_id'],
    read: 'members',
    priority: 1,
  }),
  patient_documents: table({
    columns: {
      patient_profile_id: to('patient_profiles'),
      treatment_id: to('treatments'),
      file_id: to('files'),
      name: text,
      mime_type: text,
      upload_status: uploadStatus,
      upload_error: longText,
      num_retries: integer,
      thumbnail_base64: longText,
      thumbnail_mime_type: text,
      thumbnail_width: integer,
      thumbnail_height: integer,
      size_bytes: integer,
      taken_at: instant,
      thumbnail_generation_status: oneOf('progress_status'),
      upload_initiated_by_session_id: text,
      upload_progress_percentage: real,
      ...times,
    },
    indexes: { patient: ['patient_profile_id'], treatment: ['treatment_id'], file: ['file_id'] },
    clinicBy: ['patient_profile_id'],
    read: 'patients.view',
    priority: 4,
    datedBy: 'created_at',
  }),
  files: table({
    columns: {
      ...clinic,
      owner_user_id: text,
      collection: text,
      storage_provider: text,
      storage_bucket: text,
      storage_path: text,
      mime_type: text,
      size_bytes: integer,
      content_hash: text,
      upload_status: uploadStatus,
      upload_error: longText,
      num_retries: integer,
      upload_initiated_by_session_id: text,
      deleted_at: instant,
      ...times,
    },
    indexes: { standing: ['upload_status'] },
    clinicBy: byClinic,
    read: 'files',
    priority: 3,
    datedBy: 'created_at',
  }),
  attachment_downloads: table({
    columns: { attachment_table_row_id: text, is_explicitly_downloaded: boolean },
    indexes: { row: ['attachment_table_row_id'] },
    localOnly: true,
    read: 'user',
    priority: 3,
  }),
  prayer_timetables: table({
    columns: {
      country: oneOf('country_code'),
      city_index: integer,
      city_name: text,
      latitude: real,
      longitude: real,
      base_utc_offset: real,
      data_version: text,
      downloaded_at: instant,
    },
    localOnly: true,
    read: 'user',
    priority: 3,
  }),
  prayer_timetable_days: table({
    columns: {
      timetable_id: text,
      month: integer,
      day: integer,
      fajr: text,
      sunrise: text,
      dhuhr: text,
      asr: text,
      maghrib: text,
      isha: text,
    },
    indexes: { timetable: ['timetable_id', 'month', 'day'] },
    localOnly: true,
    read: 'user',
    priority: 3,
  }),
  /** A cache of the sums in a clinic's wallets; the row's id is the clinic's. */
  known_wallet_totals: table({
    columns: { includes_credits: boolean, sums: record },
    localOnly: true,
    read: 'user',
    priority: 3,
  }),
  organization_preferences: table({
    columns: {
      ...clinic,
      hour_cycle: oneOf('hour_cycle_preference'),
      numbering_system: text,
      currency_display_preference: text,
      enabled_currencies: manyOf('Currency'),
      tooth_numbering_system: oneOf('tooth_numbering_system'),
      primary_hex_color: text,
      wallet_include_credits: boolean,
      reminders_enabled: boolean,
      reminders_lead_hours: integer,
      preferred_reminders_message_phone_number_id: to('org_phone_numbers'),
      ...times,
    },
    indexes: { clinic: ['organization_id'] },
    clinicBy: byClinic,
    read: 'members',
    priority: 1,
    oneFor: ['organization_id'],
  }),
  org_phone_numbers: table({
    columns: { ...clinic, value: text, verified_at: instant, ...times },
    clinicBy: byClinic,
    read: 'members',
    priority: 1,
  }),
  user_preferences: table({
    columns: {
      user_id: text,
      onboarding_completed: boolean,
      /** Where the user stands with setting up their clinics. */
      setup_progress: record,
      default_calendar_visibility: oneOf('external_calendar_visibility'),
      whats_new_dismissed_intrusive_tips: list,
      ...times,
    },
    indexes: { user: ['user_id'] },
    read: 'user',
    priority: 1,
    oneFor: ['user_id'],
  }),
  tips: table({
    columns: {
      type: oneOf('tip_type'),
      intrusive: boolean,
      viewable_from: instant,
      viewable_until: instant,
      ...times,
    },
    read: 'everyone',
    priority: 3,
  }),
  tip_views: table({
    columns: { user_id: text, tip_id: to('tips'), ...times },
    indexes: { user: ['user_id', 'tip_id'] },
    read: 'user',
    priority: 3,
    oneFor: ['user_id', 'tip_id'],
  }),
  user_bans: table({
    columns: { user_id: text, ...times },
    indexes: { user: ['user_id'] },
    read: 'user',
    priority: 1,
  }),
  system_alerts: table({
    columns: { level: text, audience: text, dismissibility: text, expires_at: instant, ...times },
    read: 'everyone',
    priority: 1,
  }),
  alert_translations: table({
    columns: { alert_id: to('system_alerts'), locale: oneOf('Locale'), message: text, ...times },
    indexes: { alert: ['alert_id'] },
    read: 'everyone',
    priority: 1,
  }),
  currency_rates: table({
    columns: {
      ...clinic,
      one_of_currency: oneOf('Currency'),
      equals_x_of_currency: oneOf('Currency'),
      buy_rate: real,
      sell_rate: real,
      source: oneOf('currency_rate_source'),
      timestamp: instant,
      ...times,
    },
    indexes: { timestamp: ['timestamp'], pair: ['one_of_currency', 'equals_x_of_currency', 'timestamp'] },
    clinicBy: byClinic,
    shared: true,
    read: 'members',
    priority: 2,
  }),
  treatment_other_currency_amounts: otherCurrencyAmounts('treatments', 'treatment_id', 'prices', 2, 'treatment_id'),
  transaction_other_currency_amounts: otherCurrencyAmounts(
    'transactions',
    'transaction_id',
    'transactions',
    2,
    'transaction_id',
  ),
  treatment_type_other_currency_amounts: otherCurrencyAmounts(
    'treatment_type_organization_customizations',
    'treatment_type_organization_customization_id',
    'members',
    1,
  ),
  labs: table({
    columns: {
      ...clinic,
      name: text,
      email: text,
      phone_numbers: list,
      archived_at: instant,
      address: text,
      notes: text,
      ...times,
    },
    clinicBy: byClinic,
    read: 'members',
    priority: 1,
  }),
  lab_service_categories: table({
    columns: { ...clinic, name: text, ...times },
    clinicBy: byClinic,
    read: 'members',
    priority: 1,
  }),
  lab_services: table({
    columns: {
      ...clinic,
      lab_id: to('labs'),
      category_id: to('lab_service_categories'),
      name: text,
      description: text,
      unit: oneOf('pricing_unit'),
      default_amount: amount,
      default_currency: oneOf('Currency'),
      archived_at: instant,
      ...times,
    },
    indexes: { lab: ['lab_id'] },
    clinicBy: ['organization_id', 'lab_id'],
    read: 'members',
    priority: 1,
  }),
  lab_service_other_currency_amounts: otherCurrencyAmounts('lab_services', 'lab_service_id', 'members', 1),
  lab_work_items: table({
    columns: {
      lab_id: to('labs'),
      lab_service_id: to('lab_services'),
      treatment_id: to('treatments'),
      name: text,
      notes: text,
      status: oneOf('lab_work_item_status'),
      ...money,
      sent_to_lab_at: instant,
      received_by_lab_at: instant,
      completed_at: instant,
      ...times,
    },
    indexes: { treatment: ['treatment_id'], lab: ['lab_id'] },
    clinicBy: ['treatment_id', 'lab_id'],
    read: 'treatments',
    priority: 2,
    datedBy: 'treatment_id',
  }),
  lab_work_item_other_currency_amounts: otherCurrencyAmounts(
    'lab_work_items',
    'lab_work_item_id',
    'treatments',
    2,
    'lab_work_item_id',
  ),
  user_external_calendars: table({
    columns: {
      user_id: text,
      color: text,
      is_primary: boolean,
      visibility: oneOf('external_calendar_visibility'),
      source: oneOf('external_calendar_source'),
      ...times,
    },
    indexes: { user: ['user_id'] },
    read: 'colleagues',
    priority: 2,
  }),
  user_external_calendar_details: table({
    columns: { user_id: text, name: text, ...times },
    read: 'user',
    priority: 2,
  }),
  external_calendar_events: table({
    columns: {
      user_id: text,
      user_external_calendar_id: to('user_external_calendars'),
      starts_at: instant,
      ends_at: instant,
      start_date: date,
      end_date: date,
      is_all_day: boolean,
      status: oneOf('external_calendar_event_status'),
      user_busy_status: oneOf('external_calendar_user_busy_status'),
      ...times,
    },
    indexes: { starts: ['starts_at', 'ends_at'], calendar: ['user_external_calendar_id'] },
    read: 'colleagues',
    priority: 2,
  }),
  external_calendar_event_details: table({
    columns: { user_id: text, title: text, ...times },
    read: 'user',
    priority: 2,
  }),
  form_templates: table({
    columns: { ...clinic, name: text, type: text, archived_at: instant, ...times },
    clinicBy: byClinic,
    read: 'members',
    priority: 3,
  }),
  form_template_versions: table({
    columns: { form_template_id: to('form_templates'), questionnaire_json: document, ...added },
    indexes: { template: ['form_template_id', 'created_at'] },
    clinicBy: ['form_template_id'],
    read: 'members',
    priority: 3,
  }),
  filled_forms: table({
    columns: {
      ...clinic,
      patient_profile_id: to('patient_profiles'),
      treatment_id: to('treatments'),
      form_template_version_id: to('form_template_versions'),
      status: text,
      response_json: document,
      metadata: document,
      finalized_at: instant,
      ...times,
    },
    indexes: { patient: ['patient_profile_id'] },
    clinicBy: ['organization_id', 'patient_profile_id'],
    read: 'patients.view',
    priority: 3,
  }),
  permission_overrides: table({
    columns: { user_id: text, ...clinic, on: text, action: text, effect: text, ...times },
    indexes: { user: ['organization_id', 'user_id'] },
    clinicBy: byClinic,
    read: 'team_member_permissions.read',
    priority: 1,
  }),
  /** What the server answered to the person who made a change: mostly that it will never take it. */
  refused_changes: table({
    columns: {
      client_change_id: integer,
      table_name: text,
      row_id: text,
      operation: text,
      value: record,
      code: text,
      message: text,
      refused_at: instant,
      seen_at: instant,
    },
    indexes: { seen: ['seen_at'] },
    localOnly: true,
    read: 'user',
    priority: 1,
  }),
  /** Files that are being added to patients. When that is interrupted, their names are all that the device has of them. */
  files_being_added: table({
    columns: { adding_id: text, patient_profile_id: text, name: text },
    localOnly: true,
    read: 'user',
    priority: 1,
  }),
  /** What the server has deleted for this device, in case it loses that. */
  sent_deletions: table({
    columns: { client_change_id: integer, table_name: text, row_id: text, save: integer, sent_at: instant },
    localOnly: true,
    read: 'user',
    priority: 1,
  }),
} as const satisfies Record<string, Table>;

export type TableName = keyof typeof tables;
export type ColumnName<T extends TableName> = keyof (typeof tables)[T]['columns'] & string;

type Stored<K extends ColumnKind> = K extends 'integer' | 'real' | 'boolean' ? number : string;

/** A row as it lies in SQLite, on the device and on the server; every column but `id` may be null. */
export type StoredRow<T extends TableName> = { id: string } & {
  [C in ColumnName<T>]: Stored<
    (typeof tables)[T]['columns'][C] extends Column ? (typeof tables)[T]['columns'][C]['kind'] : 'text'
  > | null;
};

/** All tables with their stored rows: the database type of the query builder. */
export type ClinicDatabase = { [T in TableName]: StoredRow<T> };

export const tableNames = Object.keys(tables) as TableName[];

/** The tables that the server knows. */
export const syncedTableNames = tableNames.filter((name) => !(tables[name] as Table).localOnly);

export const isTableName = (name: string): name is TableName => Object.hasOwn(tables, name);

/** For names that somebody sent: the server has no tables that stay on the devices. */
export const isSyncedTableName = (name: string): name is TableName =>
  isTableName(name) && !(tables[name] as Table).localOnly;

export const describe = (name: TableName): Table => tables[name];

import type { ColumnName, TableName } from '@quorvelane/domain/tables';

/** How a column's value is changed in a disguised copy. Null stays null. */
export type ColumnRule =
  /** Unchanged, since it tells nothing about anybody: a day, a status, a colour. */
  | 'same'
  /** The id of a row or a person, replaced by that of its copy. */
  | 'id'
  | 'first name'
  | 'last name'
  /** Another day of the same year. */
  | 'birthday'
  | 'file number'
  | 'phone'
  | 'phones'
  | 'amount'
  /** Changed like an amount, unless it is a share of the price. */
  | 'discount'
  /** Taken from the drawing that replaces a photo. */
  | 'picture'
  /** This text replaces what people have written. */
  | { text: string }
  /** This text and a number, so that people can tell the rows apart. */
  | { numbered: string }
  /** "Service" and a number, which is the same in all tables that name the service. */
  | 'service'
  | 'left out';

type Rules<T extends TableName> = { readonly [C in ColumnName<T>]?: ColumnRule };

const times = { created_at: 'same', updated_at: 'same' } as const;
const clinic = { organization_id: 'id' } as const;
const money = { amount: 'amount', currency: 'same' } as const;
const hours = { day_of_week: 'same', starts_at: 'same', ends_at: 'same' } as const;

/**
 * The columns that a disguised copy has of each table. Tables that are left out are not copied, but some rows in them
 * are made up for the copy. Free texts, answers, bank accounts and file names can't be disguised, so none is copied.
 */
export const columnRules: { readonly [T in TableName]: Rules<T> | 'left out' } = {
  organizations: 'left out',
  user_profiles: 'left out',
  files: 'left out',

  user_organization_associations: {
    ...clinic,
    ...times,
    user_id: 'id',
    roles: 'same',
    disabled_at: 'same',
    joined_using_invite_id: 'left out',
  },
  permission_overrides: { ...clinic, ...times, user_id: 'id', on: 'same', action: 'same', effect: 'same' },
  organization_preferences: {
    ...clinic,
    ...times,
    hour_cycle: 'same',
    numbering_system: 'same',
    currency_display_preference: 'same',
    enabled_currencies: 'same',
    tooth_numbering_system: 'same',
    primary_hex_color: 'same',
    wallet_include_credits: 'same',
    reminders_enabled: 'same',
    reminders_lead_hours: 'same',
    preferred_reminders_message_phone_number_id: 'id',
  },
  org_phone_numbers: { ...clinic, ...times, value: 'phone', verified_at: 'same' },
  organization_work_schedules: { ...clinic, ...times, ...hours },
  member_work_schedules: { ...times, ...hours, organization_association_id: 'id', user_id: 'id' },
  member_scheduling_preferences: { ...clinic, ...times, member_id: 'id', preferred_day_period: 'same' },
  member_blocked_times: {
    ...clinic,
    ...times,
    member_id: 'id',
    starts_at: 'same',
    ends_at: 'same',
    start_date: 'same',
    end_date: 'same',
    reason: 'left out',
  },
  todos: {
    ...clinic,
    ...times,
    description: { numbered: 'مهمّة' },
    notes: 'left out',
    assigned_organization_member_id: 'id',
    created_by_organization_member_id: 'id',
    due_at: 'same',
    due_date: 'same',
    due_is_all_day: 'same',
    completed_at: 'same',
    order_key: 'same',
  },
  todo_reminders: { ...times, todo_id: 'id', remind_at: 'same', is_all_day: 'same' },
  chairs: { ...clinic, ...times, name: { numbered: 'كرسي' }, hex_color: 'same', archived_at: 'same' },

  treatment_types: { ...clinic, ...times, name: 'service', restrictions: 'same' },
  treatment_types_translations: { ...clinic, ...times, treatment_type_id: 'id', locale: 'same', name: 'service' },
  treatment_type_categories: { ...clinic, ...times, name: { numbered: 'فئة' } },
  treatment_type_organization_customizations: {
    ...clinic,
    ...times,
    ...money,
    treatment_type_id: 'id',
    name: 'service',
    description: 'left out',
    category_id: 'id',
    unit: 'same',
    default_duration_minutes: 'same',
    archived: 'same',
  },
  treatment_type_steps: {
    ...times,
    treatment_type_organization_customizations_id: 'id',
    name: { numbered: 'خطوة' },
    description: 'left out',
    default_duration_minutes: 'same',
    sort_order: 'same',
  },
  treatment_type_other_currency_amounts: { ...times, ...money, treatment_type_organization_customization_id: 'id' },

  patient_profiles: {
    ...clinic,
    ...times,
    org_local_id: 'file number',
    user_id: 'left out',
    first_name: 'first name',
    last_name: 'last name',
    gender: 'same',
    date_of_birth: 'birthday',
    email: 'left out',
    address: 'left out',
    note: 'left out',
    preferred_day_period: 'same',
    agreed_to_reminders_at: 'same',
    reminders_opted_out_at: 'same',
    archived_at: 'same',
  },
  patient_phone_numbers: { ...times, patient_profile_id: 'id', value: 'phone', order_key: 'same' },
  patient_profile_labels: {
    ...clinic,
    ...times,
    label: { numbered: 'وسم' },
    hex_color: 'same',
    created_by_system_for_purpose: 'same',
  },
  patient_profile_label_associations: { ...times, patient_profile_id: 'id', patient_profile_label_id: 'id' },
  patient_documents: {
    ...times,
    patient_profile_id: 'id',
    treatment_id: 'id',
    file_id: 'picture',
    name: 'picture',
    mime_type: 'picture',
    upload_status: 'picture',
    upload_error: 'left out',
    num_retries: 'left out',
    thumbnail_base64: 'picture',
    thumbnail_mime_type: 'picture',
    thumbnail_width: 'picture',
    thumbnail_height: 'picture',
    size_bytes: 'picture',
    taken_at: 'same',
    thumbnail_generation_status: 'picture',
    upload_initiated_by_session_id: 'left out',
    upload_progress_percentage: 'left out',
  },

  patient_appointments: {
    ...times,
    patient_profile_id: 'id',
    treatment_id: 'id',
    treatment_type_step_id: 'id',
    starts_at: 'same',
    ends_at: 'same',
    status: 'same',
    canceled_at: 'same',
    notes: 'left out',
    assigned_organization_member_id: 'id',
    assigned_chair_id: 'id',
  },
  patient_appointment_status_events: {
    created_at: 'same',
    patient_appointment_id: 'id',
    from_status: 'same',
    to_status: 'same',
    reason: 'left out',
    changed_by_member_id: 'id',
  },
  treatments: {
    ...times,
    ...money,
    patient_profile_id: 'id',
    treatment_type_id: 'id',
    starts_at: 'same',
    ends_at: 'same',
    notes: 'left out',
    assigned_organization_member_id: 'id',
    assigned_organization_member_profit_share: 'same',
    assigned_organization_member_expense_share: 'same',
  },
  treatment_other_currency_amounts: { ...times, ...money, treatment_id: 'id' },
  treatment_discounts: { ...times, treatment_id: 'id', type: 'same', value: 'discount', reason: 'left out' },
  treatment_labels: {
    ...clinic,
    ...times,
    label: { numbered: 'وسم' },
    hex_color: 'same',
    created_by_system_for_purpose: 'same',
  },
  treatment_label_associations: { ...times, treatment_id: 'id', treatment_label_id: 'id' },
  treatment_tooth_associations: { ...times, treatment_id: 'id', tooth_id: 'same' },
  treatment_notes: { ...times, treatment_id: 'id', body: { text: 'ملاحظة' }, created_by_member_id: 'id' },

  payment_groups: { ...clinic, ...times, kind: 'same', notes: 'left out', created_by_member_id: 'id' },
  transactions: {
    ...clinic,
    ...times,
    ...money,
    kind: 'same',
    preferred_display_currency: 'same',
    paid_at: 'same',
    due_at: 'same',
    notes: 'left out',
    patient_profile_id: 'id',
    treatment_id: 'id',
    lab_work_item_id: 'id',
    expense_category_id: 'id',
    payee_organization_association_id: 'id',
    payment_group_id: 'id',
    transfer_group_id: 'id',
    wallet_id: 'id',
    created_by_member_id: 'id',
  },
  transaction_other_currency_amounts: { ...times, ...money, transaction_id: 'id' },
  expense_categories: { ...clinic, ...times, name: { numbered: 'بند' }, hex_color: 'same' },
  wallets: {
    ...clinic,
    ...times,
    name: { numbered: 'محفظة' },
    kind: 'same',
    currency: 'same',
    sort_order: 'same',
    archived_at: 'same',
    created_by_member_id: 'id',
  },
  default_wallet_names: { ...clinic, ...times, currency: 'same', name: { text: 'الصندوق' } },
  currency_rates: {
    ...clinic,
    ...times,
    one_of_currency: 'same',
    equals_x_of_currency: 'same',
    buy_rate: 'same',
    sell_rate: 'same',
    source: 'same',
    timestamp: 'same',
  },

  labs: {
    ...clinic,
    ...times,
    name: { numbered: 'مخبر' },
    email: 'left out',
    phone_numbers: 'phones',
    archived_at: 'same',
    address: 'left out',
    notes: 'left out',
  },
  lab_service_categories: { ...clinic, ...times, name: { numbered: 'فئة' } },
  lab_services: {
    ...clinic,
    ...times,
    lab_id: 'id',
    category_id: 'id',
    name: { numbered: 'عمل مخبري' },
    description: 'left out',
    unit: 'same',
    default_amount: 'amount',
    default_currency: 'same',
    archived_at: 'same',
  },
  lab_service_other_currency_amounts: { ...times, ...money, lab_service_id: 'id' },
  lab_work_items: {
    ...times,
    ...money,
    lab_id: 'id',
    lab_service_id: 'id',
    treatment_id: 'id',
    name: { text: 'عمل مخبري' },
    notes: 'left out',
    status: 'same',
    sent_to_lab_at: 'same',
    received_by_lab_at: 'same',
    completed_at: 'same',
  },
  lab_work_item_other_currency_amounts: { ...times, ...money, lab_work_item_id: 'id' },

  // These would tell who was invited, where the money lies, and what patients wrote and signed.
  user_organization_invites: 'left out',
  wallet_bank_details: 'left out',
  form_templates: 'left out',
  form_template_versions: 'left out',
  filled_forms: 'left out',
  // These are made by the server, which makes them for the copy again if it needs them.
  backup_records: 'left out',
  ai_suggestion_runs: 'left out',
  patient_appointment_reminder_sends: 'left out',
  resolved_permissions: 'left out',
  resolved_platform_permissions: 'left out',
  // Rows that belong to a user rather than to the clinic, and rows that all clinics share.
  member_availability_sharing: 'left out',
  user_external_calendars: 'left out',
  user_external_calendar_details: 'left out',
  external_calendar_events: 'left out',
  external_calendar_event_details: 'left out',
  user_preferences: 'left out',
  user_bans: 'left out',
  tips: 'left out',
  tip_views: 'left out',
  system_alerts: 'left out',
  alert_translations: 'left out',
  // These are only on devices.
  attachment_downloads: 'left out',
  prayer_timetables: 'left out',
  prayer_timetable_days: 'left out',
  known_wallet_totals: 'left out',
  refused_changes: 'left out',
  files_being_added: 'left out',
  sent_deletions: 'left out',
};

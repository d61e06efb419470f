-- The server's own tables as they were when their changes began to be numbered. Data folders have these tables: what is
-- changed here never reaches them. Add a step to steps.ts instead.

-- What the server remembers of itself

create table if not exists server_values (name text primary key, value text not null) strict;
create table if not exists server_starts (
  number integer primary key, id text not null unique, operation integer not null
) strict;

-- Accounts, and how people sign in

create table if not exists accounts (
  id text primary key,
  email text unique,
  email_confirmed_at text,
  phone text unique,
  phone_confirmed_at text,
  password_hash text,
  created_at text not null,
  updated_at text not null
) strict;
create index if not exists accounts_by_age on accounts (created_at);
create table if not exists user_metadata (
  account_id text primary key references accounts (id) on delete cascade,
  notes text not null
) strict;
create table if not exists sessions (
  id text primary key,
  account_id text not null references accounts (id) on delete cascade,
  aal text not null,
  amr text not null,
  renewals integer not null,
  renewed_at integer not null,
  end_reason text,
  client text,
  created_at text not null,
  seen_at integer,
  opened_by text
) strict;
create index if not exists sessions_by_account on sessions (account_id);
create table if not exists one_time_codes (
  id integer primary key,
  purpose text not null,
  contact text not null,
  account_id text references accounts (id) on delete cascade,
  code_hash text not null,
  link_hash text not null,
  sign_up text,
  wrong_tries integer not null default 0,
  sent_at integer not null
) strict;
create index if not exists one_time_codes_by_contact on one_time_codes (contact, purpose);
create table if not exists auth_challenges (
  id text primary key, purpose text not null, subject text, expires_at integer not null
) strict, without rowid;
create table if not exists passkeys (
  id text primary key,
  account_id text not null references accounts (id) on delete cascade,
  credential_id text not null unique,
  public_key text not null,
  sign_count integer not null,
  friendly_name text not null,
  created_at text not null,
  last_used_at text
) strict;
create index if not exists passkeys_by_account on passkeys (account_id);
create table if not exists second_factors (
  id text primary key,
  account_id text not null references accounts (id) on delete cascade,
  type text not null,
  friendly_name text,
  phone text,
  secret text,
  last_step integer not null,
  passkey text,
  status text not null,
  created_at text not null,
  updated_at text not null
) strict;
create index if not exists second_factors_by_account on second_factors (account_id);
create table if not exists provider_identities (
  id text primary key,
  provider text not null,
  subject text not null,
  account_id text not null references accounts (id) on delete cascade,
  email text not null,
  name text,
  created_at text not null,
  last_sign_in_at text not null,
  unique (provider, subject)
) strict;
create index if not exists provider_identities_by_account on provider_identities (account_id);
create table if not exists email_changes (
  account_id text primary key references accounts (id) on delete cascade,
  email text not null,
  is_old_confirmed integer not null,
  is_new_confirmed integer not null,
  created_at integer not null
) strict;
create table if not exists vouched_contacts (
  account_id text not null references accounts (id) on delete cascade,
  kind text not null,
  is_proven integer not null default 0,
  primary key (account_id, kind)
) strict, without rowid;
create table if not exists account_deletions (
  account_id text primary key references accounts (id) on delete cascade, scheduled_for text not null
) strict;
create table if not exists clinic_deletions (
  organization_id text primary key, account_id text not null, scheduled_for text not null
) strict;
create table if not exists link_requests (
  id text primary key,
  body text not null,
  changed_at integer not null
) strict;
create table if not exists consent_records (
  subject_id text primary key,
  domain text not null,
  preferences text not null,
  given_at integer not null
) strict;

-- Accounts that may be made up

create table if not exists sign_ups (
  account_id text primary key,
  email text,
  phone text,
  address text,
  browser text,
  created_at text not null,
  decision text,
  mailbox text,
  due_at text
) strict;
create index if not exists sign_ups_by_address on sign_ups (address, created_at);
create index if not exists sign_ups_by_browser on sign_ups (browser, created_at);
create index if not exists sign_ups_by_mailbox on sign_ups (mailbox);
create index if not exists sign_ups_due on sign_ups (due_at) where due_at is not null;
create table if not exists blocked_domains (
  id integer primary key,
  domain text not null unique,
  reason text not null,
  added_by text not null,
  added_at text not null
) strict;
create table if not exists sign_up_attempts (
  day text not null,
  decision text not null,
  attempts integer not null,
  primary key (day, decision)
) strict, without rowid;
create table if not exists sign_up_reviews (
  account_id text primary key references accounts (id) on delete cascade,
  status text,
  band text not null,
  log_odds real not null,
  headline text,
  signals text not null,
  "trigger" text not null,
  scored_at text not null,
  changed_at text not null
) strict;
create index if not exists sign_up_reviews_listed on sign_up_reviews (status, changed_at) where status is not null;

-- What devices download

create table if not exists sync_buckets (
  id integer primary key, name text not null unique, scope text not null, audience text not null,
  priority integer not null, year integer,
  -- The sum of all operations ever logged here: devices compare it with their own.
  checksum integer not null default 0,
  operations integer not null default 0, living integer not null default 0,
  last_operation integer not null default 0, tidied_at integer not null default 0,
  -- What the rows in the operations weigh.
  bytes integer not null default 0
) strict;
create index if not exists sync_buckets_scope on sync_buckets (scope);
create table if not exists sync_operations (
  id integer primary key autoincrement, bucket_id integer not null, kind text not null,
  table_name text, row_id text, checksum integer not null, data text, is_living integer not null
) strict;
create index if not exists sync_operations_bucket on sync_operations (bucket_id, id, is_living);
create unique index if not exists sync_operations_living
  on sync_operations (table_name, row_id, bucket_id) where is_living = 1;
create table if not exists sync_write_checkpoints (
  user_id text not null, client_id text not null, number integer not null, primary key (user_id, client_id)
) strict, without rowid;

-- What devices upload

create table if not exists upload_queues (
  number integer primary key,
  user_id text not null,
  client_db_id text not null,
  unique (user_id, client_db_id)
) strict;
create table if not exists uploaded_changes (
  queue integer not null,
  client_change_id integer not null,
  primary key (queue, client_change_id)
) strict, without rowid;
create table if not exists refused_uploads (
  queue integer not null,
  client_change_id integer not null,
  table_name text not null,
  row_id text not null,
  operation text not null,
  value text,
  code text not null,
  message text not null,
  refused_at text not null,
  primary key (queue, client_change_id)
) strict;
create table if not exists late_refusals (
  number integer primary key autoincrement,
  queue integer not null,
  client_change_id integer not null
) strict;
create index if not exists late_refusals_queue on late_refusals (queue, number);
create table if not exists waiting_uploads (
  number integer primary key autoincrement,
  user_id text not null,
  client_db_id text not null,
  clinics text not null,
  sent text not null,
  arrived_at text not null
) strict;
create index if not exists waiting_uploads_queue on waiting_uploads (user_id, client_db_id);
create table if not exists waiting_rows (
  upload integer not null references waiting_uploads (number) on delete cascade,
  table_name text not null,
  row_id text not null,
  primary key (table_name, row_id, upload)
) strict, without rowid;
create index if not exists waiting_rows_upload on waiting_rows (upload);
create table if not exists folded_rows (
  table_name text not null,
  id text not null,
  kept_id text not null,
  primary key (table_name, id)
) strict, without rowid;
create table if not exists credit_deposits (
  organization_id text not null, id text not null, amount real not null, primary key (organization_id, id)
) strict, without rowid;

-- The history of the clinics

create table if not exists audit_audiences (
  id integer primary key, organization_id text not null, before text not null, after text not null,
  unique (organization_id, before, after)
) strict;
create table if not exists audit_log (
  id integer primary key autoincrement,
  organization_id text not null,
  audience_id integer not null,
  first_id integer,
  table_name text not null,
  operation text not null,
  created_at text not null,
  client_change_id integer,
  user_organization_association_id text,
  local_client_transaction_id text,
  batch_id text not null,
  performed_by_user_name text,
  metadata text not null
) strict;
create index if not exists audit_log_audience on audit_log (audience_id);

-- Clinics and their members

create table if not exists clinic_openings (
  organization_id text primary key, onboarded_by text not null, created_by text not null, opened_at text not null
) strict, without rowid;
create index if not exists clinic_openings_by_creator on clinic_openings (created_by, opened_at);
create index if not exists clinic_openings_by_opener on clinic_openings (onboarded_by);
create table if not exists organization_member_onboardings (
  organization_id text not null,
  user_id text not null,
  begun_at text not null,
  completed_at text,
  primary key (organization_id, user_id)
) strict, without rowid;
create index if not exists organization_member_onboardings_by_user on organization_member_onboardings (user_id);
create table if not exists invite_setters (
  invite_id text not null,
  part text not null,
  user_id text not null,
  primary key (invite_id, part, user_id)
) strict, without rowid;
create index if not exists invite_setters_by_user on invite_setters (user_id);
create table if not exists removed_memberships (
  membership_id text primary key,
  disabled_at text not null
) strict, without rowid;

-- Messages, and what patients are told of their appointments

create table if not exists outbox (
  id integer primary key autoincrement,
  channel text not null,
  recipient text not null,
  subject text,
  text text not null,
  code text,
  sent_at text not null,
  footer text,
  is_for_patient integer not null default 0
) strict;
create table if not exists reminder_log (
  id integer primary key autoincrement,
  organization_id text not null,
  patient_profile_id text not null,
  patient_appointment_id text not null,
  starts_at text not null,
  kind text not null,
  reminds integer not null,
  status text not null,
  channel text,
  delivery_status text,
  delivery_known_at text,
  created_at text not null
) strict;
create index if not exists reminder_log_pages on reminder_log (organization_id, id);
create index if not exists reminder_log_appointments on reminder_log (patient_appointment_id, id);
create table if not exists appointment_changes (
  patient_appointment_id text primary key,
  patient_profile_id text not null,
  starts_at text not null,
  was_cancelled integer not null,
  changed_at text not null
) strict, without rowid;
create index if not exists appointment_changes_age on appointment_changes (changed_at);
create index if not exists patient_appointments_ahead on patient_appointments (starts_at)
  where coalesce(status, 'scheduled') = 'scheduled';

-- Photos and papers

create table if not exists objects (
  key text primary key, size_bytes integer not null, content_type text not null, etag text not null,
  arrived_at text not null, upload_id text, is_claimed integer not null
) strict, without rowid;
create index if not exists objects_unclaimed on objects (arrived_at) where is_claimed = 0;
create table if not exists object_uploads (
  id text primary key, key text not null, size_bytes integer not null, content_type text not null,
  begun_at text not null
) strict;
create index if not exists object_uploads_by_key on object_uploads (key);
create table if not exists object_removals (key text primary key) strict;

-- Copies of the clinics' data, and calendars of Google

create table if not exists backup_settings (
  organization_id text primary key, interval text, destination text not null,
  policy text not null, count integer not null, days integer not null,
  saved_at text not null
) strict, without rowid;
create table if not exists backups_begun (
  id text primary key, organization_id text not null, destination_type text not null, trigger_type text not null,
  created_at text not null
) strict, without rowid;
create table if not exists backup_drives (
  organization_id text primary key, subject text not null, email text not null, user_id text not null,
  needs_consent integer not null, copies_left integer
) strict, without rowid;
create table if not exists google_calendar_links (
  account_id text primary key references accounts (id) on delete cascade,
  subject text not null,
  email text not null,
  needs_consent integer not null
) strict, without rowid;

-- The support

create table if not exists helpdesk_conversations (
  id text primary key,
  user_id text not null,
  status text not null,
  created_at text not null,
  waiting_since text,
  organization_id text,
  client text not null,
  seen_number integer not null default 0
) strict;
create index if not exists helpdesk_conversations_by_user on helpdesk_conversations (user_id);
create table if not exists helpdesk_messages (
  number integer primary key autoincrement,
  id text not null unique,
  conversation_id text not null references helpdesk_conversations (id) on delete cascade,
  author text not null,
  author_name text,
  text text not null,
  created_at text not null
) strict;
create index if not exists helpdesk_messages_by_conversation on helpdesk_messages (conversation_id);
create table if not exists helpdesk_files (
  key text primary key,
  message_id text not null references helpdesk_messages (id) on delete cascade,
  name text not null,
  content_type text not null,
  content blob not null,
  thumbnail blob
) strict;
create index if not exists helpdesk_files_by_message on helpdesk_files (message_id);
create table if not exists helpdesk_tokens (
  hash text primary key,
  session_id text not null,
  user_id text not null,
  holder text not null
) strict;
create index if not exists helpdesk_tokens_by_user on helpdesk_tokens (user_id);
create index if not exists helpdesk_tokens_by_session on helpdesk_tokens (session_id);

-- Those who run the service

create table if not exists platform_roles (
  user_id text not null references accounts (id) on delete cascade,
  role text not null,
  granted_at text not null,
  primary key (user_id, role)
) strict;
create table if not exists platform_overrides (
  user_id text not null references accounts (id) on delete cascade,
  resource text not null,
  action text not null,
  effect text not null,
  set_at text not null,
  primary key (user_id, resource, action)
) strict;
create table if not exists platform_history (
  id integer primary key autoincrement,
  at text not null,
  actor_id text not null,
  action text not null,
  target text not null,
  reason text,
  details text not null
) strict;
create index if not exists platform_history_target on platform_history (target, id);
create table if not exists clinic_assignments (
  organization_id text not null,
  operator_id text not null,
  assigned_by text not null,
  reason text not null,
  assigned_at text not null,
  primary key (organization_id, operator_id)
) strict, without rowid;
create index if not exists clinic_assignments_by_operator on clinic_assignments (operator_id);
create table if not exists clinic_bans (
  organization_id text not null,
  banned_user_id text not null,
  since text not null,
  primary key (organization_id, banned_user_id)
) strict, without rowid;
create index if not exists clinic_bans_user on clinic_bans (banned_user_id);
create table if not exists folded_names (id text primary key, name text not null) strict, without rowid;
create table if not exists jobs (
  id text primary key,
  kind text not null,
  status text not null,
  stage text,
  done integer not null default 0,
  total integer not null default 0,
  error text,
  input text not null,
  requested_by text not null,
  created_at text not null,
  updated_at text not null
) strict;
create table if not exists app_review_sets (id text primary key, details text not null, revoked_at text) strict;
create table if not exists copied_people (
  job_id text not null, user_id text not null, email text, roles text not null, primary key (job_id, user_id)
) strict, without rowid;
create index if not exists copied_people_by_user on copied_people (user_id);

-- Versions and use of the application

create table if not exists client_builds (
  bundle_id text primary key,
  capabilities text not null,
  published_at text not null
) strict;
create table if not exists client_capability_levels (
  capability text primary key,
  level text not null,
  reason text not null,
  set_at text not null
) strict;
create table if not exists usage_events (
  id integer primary key autoincrement,
  uuid text not null unique,
  event text not null,
  distinct_id text not null,
  timestamp text not null,
  properties text not null
) strict;
create table if not exists feature_switches (key text primary key, is_on integer not null) strict;

-- The demonstration clinic

create table if not exists demo_passwords (
  account_id text primary key references accounts (id) on delete cascade, password_hash text
) strict;

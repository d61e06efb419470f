/** The keys under which the analytics service switches features on and off. */
export const remoteFlagKeys = [
  'enable_frontend_transactional_upload',
  'enable_org_schedule_calendar_editor',
  'enable_support_inbox',
  'enable_ai_chat',
  'enable_tasks_reminders',
  'enable_os_camera_capture',
  'enable_transfer_notification_actions',
  'primary_take_picture_button',
  'enable_apk_self_updates',
  'enable_transaction_totals',
  'enable_custom_wallets',
  'enable_wallets_settings',
  'enable_cross_currency_wallet_transfers',
  'enable_hide_off_hours',
  'enable_prayer_times',
  'enable_member_schedules',
  'use_legacy_appointment_filters',
  'enable_month_paid_basis_choice',
  'enable_lab_month_paid_basis_choice',
  'enable_offline_by_default',
  'enable_install_banner_dismiss',
  'onboarding_map_location',
] as const;

/**
 * The union of the literal keys above, which `as const` keeps from widening to `string`. It
 * follows the array: once a key is removed there, code that still uses it as a `RemoteFlagKey` no
 * longer compiles, and a new key needs no second entry here.
 */
export type RemoteFlagKey = (typeof remoteFlagKeys)[number];

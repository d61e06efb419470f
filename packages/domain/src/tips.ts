import type { Enum } from './enums.ts';

/**
 * What came to the application and has a note under "ما الجديد؟", and whether that note opens by itself, once for each
 * person who was there before it.
 */
export const OPENS_BY_ITSELF: Readonly<Record<Enum<'tip_type'>, boolean>> = {
  new_syrian_currency_2026: false,
  appointment_reminders_2026: false,
  member_blocked_times_2026: false,
  calendar_tasks_2026: false,
  organization_schedule_2026: false,
  smart_scheduling_suggestions_2026: false,
  appointment_defaults_memory_2026: false,
  number_and_amount_display_2026: false,
  calendar_zoom_2026: false,
  patient_and_member_wallets_2026: false,
  appointment_search_2026: false,
};

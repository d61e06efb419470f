/*
 * Gives the texts shown for the values of the three schedule enums, where a missing value is a
 * type error and ScheduleCard offers them in the order written.
 */
import type { Enum } from '@quorvelane/domain/enums';

export const INTERVAL_LABELS: Readonly<Record<Enum<'backup_schedule_interval'>, string>> = {
  one_hour: 'كل ساعة',
  one_day: 'كل يوم',
  one_week: 'كل أسبوع',
  one_month: 'كل شهر',
};

export const RETENTION_LABELS: Readonly<Record<Enum<'backup_retention_policy'>, string>> = {
  count: 'حسب العدد',
  time_period: 'حسب الفترة الزمنية',
  keep_all: 'الاحتفاظ بالكل',
};

export const DESTINATION_LABELS: Readonly<Record<Enum<'backup_destination_type'>, string>> = {
  google_drive: 'Google Drive',
  supabase_storage: 'خوادم كورفيلان',
};

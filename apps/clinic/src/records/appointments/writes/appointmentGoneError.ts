/**
 * The message with which writes to a deleted appointment are rejected.
 */
export const APPOINTMENT_GONE_ERROR = 'لم يُحفظ التغيير: حُذف هذا الموعد في هذه الأثناء، أو لم يعد متاحًا لك.';

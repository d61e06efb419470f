/**
 * Uses the singular for exactly 1, and the plural for other counts.
 */
export const saveRefusedLabel = (count: number) =>
  count === 1 ? 'حفظ الملف على هذا الجهاز' : 'حفظ الملفات على هذا الجهاز';

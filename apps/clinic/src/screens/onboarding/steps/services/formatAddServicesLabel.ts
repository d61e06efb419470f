import { sayCount } from '#/utils/sayCount';

const SERVICES = { one: 'خدمة', two: 'خدمتين', few: 'خدمات', many: 'خدمة', other: 'خدمة' };

/** What the button adds. */
export const formatAddServicesLabel = (count: number, formatNumber: (count: number) => string = String) =>
  `إضافة ${count === 0 ? 'الخدمات' : sayCount(count, SERVICES, formatNumber)}`;

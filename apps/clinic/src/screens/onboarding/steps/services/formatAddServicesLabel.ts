import { sayCount } from '#/utils/sayCount';

const SERVICES = { one: 'خدمة', two: 'خدمتين', few: 'خدمات', many: 'خدمة', other: 'خدمة' };

/** The label of the step's button, with the number of services that it adds. */
export const formatAddServicesLabel = (count: number, formatNumber: (count: number) => string = String) =>
  `إضافة ${count === 0 ? 'الخدمات' : sayCount(count, SERVICES, formatNumber)}`;

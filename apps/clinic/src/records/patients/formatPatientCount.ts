import { sayCount } from '#/utils/sayCount';

const WORDS = { one: 'مريض واحد', two: 'مريضان', few: 'مرضى', many: 'مريضًا', other: 'مريض' };

/** "3 مرضى": a number of patients with the right plural. */
export const formatPatientCount = (count: number, format?: (count: number) => string) => sayCount(count, WORDS, format);

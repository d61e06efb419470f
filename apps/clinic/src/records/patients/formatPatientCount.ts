import { sayCount } from '#/utils/sayCount';

const WORDS = { one: 'مريض واحد', two: 'مريضان', few: 'مرضى', many: 'مريضًا', other: 'مريض' };

/** A number of patients as Arabic counts them. */
export const formatPatientCount = (count: number, format?: (count: number) => string) => sayCount(count, WORDS, format);

import { sayCount } from '#/utils/sayCount';

export const ALL_PATIENTS_LABEL = 'كل المرضى';

const CHOSEN_PATIENTS = {
  one: 'مريض واحد محدد',
  two: 'مريضان محددان',
  few: 'مرضى محددون',
  many: 'مريضًا محددًا',
  other: 'مريض محدد',
};

/** The label of a filter by patients, with the number of selected ones. */
export const formatSelectedPatientsLabel = (count: number, formatNumber?: (count: number) => string) =>
  count <= 0 ? ALL_PATIENTS_LABEL : sayCount(count, CHOSEN_PATIENTS, formatNumber);

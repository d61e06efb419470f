export const ALL_PATIENTS_LABEL = 'كل المرضى';

const plurals = new Intl.PluralRules('ar');

/** How many patients a list is narrowed down to. */
export const formatSelectedPatientsLabel = (count: number, formatNumber: (count: number) => string = String) => {
  if (count <= 0) return ALL_PATIENTS_LABEL;
  switch (plurals.select(count)) {
    case 'one':
      return 'مريض واحد محدد';
    case 'two':
      return 'مريضان محددان';
    case 'few':
      return `${formatNumber(count)} مرضى محددون`;
    case 'many':
      return `${formatNumber(count)} مريضًا محددًا`;
    default:
      return `${formatNumber(count)} مريض محدد`;
  }
};

/**
 * Words a count of patients by the Arabic plural rules, which are created on first use and then
 * kept.
 */
let plurals: Intl.PluralRules | undefined;

/** A number of patients as Arabic counts them. */
export const formatPatientCount = (count: number, format: (count: number) => string = String): string => {
  plurals ??= new Intl.PluralRules('ar');
  switch (plurals.select(count)) {
    case 'one':
      return 'مريض واحد';
    case 'two':
      return 'مريضان';
    case 'few':
      return `${format(count)} مرضى`;
    case 'many':
      return `${format(count)} مريضًا`;
    default:
      // Takes what the cases above leave, such as 0 and 100.
      return `${format(count)} مريض`;
  }
};

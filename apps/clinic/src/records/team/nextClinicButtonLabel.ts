/** The label of the button to the next clinic whose setup isn't finished; null if there is none. */
export const nextClinicButtonLabel = (
  clinics: readonly { name: string | null }[],
  format: (count: number) => string,
): string | null => {
  const [first] = clinics;
  if (!first) return null;
  if (clinics.length > 1) return `متابعة الإعداد في عيادة أخرى (${format(clinics.length)})`;
  return first.name ? `متابعة الإعداد في «${first.name}»` : 'متابعة الإعداد في عيادة أخرى';
};

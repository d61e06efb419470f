/** A number of treatments in the middle of a sentence. */
export const treatmentsCountText = (count: number, format: (count: number) => string): string => {
  if (count === 1) return 'معالجة واحدة';
  if (count === 2) return 'معالجتين';
  return `${format(count)} ${count >= 3 && count <= 10 ? 'معالجات' : 'معالجة'}`;
};

const forms = new Intl.PluralRules('ar');

/** "تغيير واحد", "تغييران", "٥ تغييرات", "٢٠ تغييرًا". */
export const countChanges = (count: number) => {
  const number = count.toLocaleString('ar-SY');
  switch (forms.select(count)) {
    case 'one':
      return 'تغيير واحد';
    case 'two':
      return 'تغييران';
    case 'few':
      return `${number} تغييرات`;
    case 'many':
      return `${number} تغييرًا`;
    default:
      return `${number} تغيير`;
  }
};

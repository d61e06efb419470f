/** "كانون الأول" as everybody writes it where there is little room: "ك١". Locale services know no short form. */
export const shortenMonths = (text: string, locale: string): string =>
  text.replace(
    /(كانون|تشرين) (الأول|الثاني)/,
    (_, name: string, place: string) => `${name[0]}${new Intl.NumberFormat(locale).format(place === 'الأول' ? 1 : 2)}`,
  );

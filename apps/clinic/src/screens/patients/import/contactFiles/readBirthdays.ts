/** "1990-03-05", also without its dashes, and with a time of day. */
const DATE = /^(\d{4})-?(0[1-9]|1[0-2])-?(0[1-9]|[12]\d|3[01])(?:T.*)?$/;
const FIRST_YEAR = '1900';

const dateOf = (text: string) => {
  const [, year = '', month, day] = DATE.exec(text) ?? [];
  return year >= FIRST_YEAR ? `${year}-${month}-${day}` : undefined;
};

/** What stands in place of a year that nobody entered: Apple writes 1604. */
const WITHOUT_YEAR = /^(?:1604-?|--)(\d\d)-?/;

/** A contact's date of birth, apart from what is no whole date. */
export const readBirthdays = (texts: readonly string[]) => {
  const whole = texts.find(dateOf);
  return {
    dateOfBirth: whole && dateOf(whole),
    others: texts.filter((text) => text !== whole).map((text) => text.replace(/T.*$/, '').replace(WITHOUT_YEAR, '$1-')),
  };
};

const withoutStart = (text: string, start: string) =>
  `${text} `.startsWith(`${start} `) ? text.slice(start.length).trim() : undefined;
const withoutEnd = (text: string, end: string) =>
  ` ${text}`.endsWith(` ${end}`) ? text.slice(0, -end.length).trim() : text;

export type NameCells = { name?: string; firstName?: string; lastName?: string };

/**
 * First and last name, from one column, from two, or from both: "عبد الله" is all first name where the family has a
 * column of its own.
 */
export const toNames = ({ name = '', firstName, lastName = '' }: NameCells): [first: string, last: string] => {
  const [word = '', ...others] = name.split(/\s+/);
  const first = firstName ?? ((lastName && withoutEnd(name, lastName)) || word);
  // A first name with a column of its own may stand nowhere in the other one.
  const rest = withoutStart(name, first) ?? (firstName ? name : others.join(' '));
  return [first, [withoutEnd(rest, lastName), lastName].filter(Boolean).join(' ')];
};

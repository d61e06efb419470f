/** The default numbers of columns, by the width of the window. */
export const AUTO_COLUMN_COUNTS = [1, 3, 5, 7] as const;
const MAX_MANUAL_COLUMNS = 14;
const MIN_MANUAL_COLUMN_WIDTH = 96;

/** The longest short side of a tablet that has no room for five columns. */
const SEVEN_INCH_MAX_SHORT_SIDE = 700;
const SEVEN_INCH_AUTO_COLUMNS = 4;

export type ColumnChoice = 'auto' | number;

/** The user's choices. Their keys are sizes of windows, given as the default number of columns there. */
export type CalendarColumnsPreference = { byAutoCount: { [autoCount: string]: ColumnChoice } };

type Resolution = {
  /** Whether the default applies, chosen or not. */
  isAuto: boolean;
  effective: number;
  /** Whether the user chose it for this size of window, for a wider one, or not at all. */
  source: 'own' | 'inherited' | 'default';
};

export type ResolvedCalendarColumns = Resolution & { autoCount: number; capacity: number };

const atLeastOne = (count: number) => Math.max(1, Math.trunc(count));

const isChoice = (choice: unknown): choice is ColumnChoice => choice === 'auto' || Number.isFinite(choice);

/** The largest number of columns that users may choose. */
export const columnCapacity = (width: number | undefined, autoCount: number) => {
  const least = atLeastOne(autoCount);
  if (width === undefined || !Number.isFinite(width) || width <= 0) return Math.max(least, MAX_MANUAL_COLUMNS);
  return Math.min(MAX_MANUAL_COLUMNS, Math.max(least, Math.floor(width / MIN_MANUAL_COLUMN_WIDTH)));
};

export const resolveColumnPreference = (
  preference: CalendarColumnsPreference | undefined,
  autoCount: number,
  capacity: number,
): Resolution => {
  const effective = atLeastOne(autoCount);
  const choices = preference?.byAutoCount ?? {};
  const resolve = (choice: ColumnChoice, most: number, source: Resolution['source']): Resolution =>
    choice === 'auto'
      ? { isAuto: true, effective, source }
      : { isAuto: false, effective: Math.min(atLeastOne(capacity), most, atLeastOne(choice)), source };

  const own = choices[effective];
  if (isChoice(own)) return resolve(own, Number.POSITIVE_INFINITY, 'own');
  // A choice for a wider window never gives a narrower one more columns than its default.
  const [nearest] = Object.entries(choices)
    .map(([count, choice]) => ({ count: Number(count), choice }))
    .filter(({ count, choice }) => Number.isFinite(count) && count > effective && isChoice(choice))
    .sort((one, other) => one.count - other.count);
  return nearest ? resolve(nearest.choice, effective, 'inherited') : resolve('auto', effective, 'default');
};

export const resolveCalendarColumns = (
  preference: CalendarColumnsPreference | undefined,
  autoCount: number,
  width: number | undefined,
): ResolvedCalendarColumns => {
  const capacity = columnCapacity(width, autoCount);
  return { ...resolveColumnPreference(preference, autoCount, capacity), autoCount: atLeastOne(autoCount), capacity };
};

type Device = { isTouch: boolean; windowWidth: number; windowHeight: number };

/** The number of columns to show: by default, a small tablet gets fewer than its window's width suggests. */
export const deviceColumnDefault = (
  { isAuto, effective }: Pick<Resolution, 'isAuto' | 'effective'>,
  { isTouch, windowWidth, windowHeight }: Device,
) => {
  const shortSide = Math.min(windowWidth, windowHeight);
  const isSmallTablet = isTouch && shortSide > 0 && shortSide <= SEVEN_INCH_MAX_SHORT_SIDE;
  return isAuto && effective === 5 && isSmallTablet ? SEVEN_INCH_AUTO_COLUMNS : effective;
};

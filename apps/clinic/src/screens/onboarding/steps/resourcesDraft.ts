import { generateStableHexColor } from '#/utils/labelColorUtils';

export type ChairEntry = { id: string; name: string; hex_color: string };
type CategoryEntry = ChairEntry & { selected: boolean };

/** The lists of the resources step, as the user left them. */
export type ResourcesDraft = {
  chairs: readonly ChairEntry[];
  categories: readonly CategoryEntry[];
  /** The clinic's rows that belong to entries, by the entries' ids. They are renamed and deleted with their entries. */
  stored: StoredEntries;
};

export type StoredEntries = Readonly<Record<string, { rowId: string; name: string; hex_color: string }>>;

/** Drafts by clinic. They are kept until the set-up ends, so that going back doesn't bring removed entries back. */
export type ResourcesDrafts = {
  get: (organizationId: string) => ResourcesDraft | undefined;
  set: (organizationId: string, draft: ResourcesDraft) => unknown;
};

type FormatNumber = (value: number) => string;

const chairOf = (number: number, formatNumber: FormatNumber): ChairEntry => {
  const name = `الكرسي ${formatNumber(number)}`;
  return { id: `chair-${number}`, name, hex_color: generateStableHexColor(name) };
};

/** The proposed categories, and whether they are selected at first. */
const CATEGORIES: readonly (readonly [string, boolean])[] = [
  ['مواد طبية', true],
  ['مخابر', true],
  ['إيجار', true],
  ['رواتب', true],
  ['كهرباء وماء', true],
  ['صيانة', false],
  ['تسويق', false],
];

export const newResourcesDraft = (formatNumber: FormatNumber): ResourcesDraft => ({
  chairs: [chairOf(1, formatNumber), chairOf(2, formatNumber)],
  categories: CATEGORIES.map(([name, selected], index) => ({
    id: `cat-${index}`,
    name,
    hex_color: generateStableHexColor(name),
    selected,
  })),
  stored: {},
});

type ClinicRow = { id: string; name: string | null; hex_color: string | null };

/** The rows that the clinic has. */
export type StoredResources = { chairs: readonly ClinicRow[]; categories: readonly ClinicRow[] };

/** Drops entries whose rows another device deleted, and proposals if another device gave the clinic its own rows. */
const withoutOutdated = <Entry extends ChairEntry>(
  entries: readonly Entry[],
  stored: StoredEntries,
  rowIds: Set<string>,
) => {
  const isBegunHere = rowIds.size === 0 || Object.values(stored).some(({ rowId }) => rowIds.has(rowId));
  return entries.filter(({ id }) => (stored[id] ? rowIds.has(stored[id].rowId) : isBegunHere));
};

/** Updates a draft by the clinic's rows, which another device may have changed since. */
export const draftWith = ({ chairs, categories, stored }: ResourcesDraft, rows: StoredResources): ResourcesDraft => {
  const known = new Set(Object.values(stored).map(({ rowId }) => rowId));
  const added = (of: readonly ClinicRow[]): ChairEntry[] =>
    of.flatMap(({ id, name, hex_color }) =>
      known.has(id) || !name ? [] : { id, name, hex_color: hex_color ?? generateStableHexColor(name) },
    );
  const idsOf = (of: readonly ClinicRow[]) => new Set(of.map(({ id }) => id));
  const rowIds = idsOf([...rows.chairs, ...rows.categories]);
  const newChairs = added(rows.chairs);
  const newCategories = added(rows.categories);
  return {
    chairs: [...withoutOutdated(chairs, stored, idsOf(rows.chairs)), ...newChairs],
    categories: [
      ...withoutOutdated(categories, stored, idsOf(rows.categories)),
      ...newCategories.map((category) => ({ ...category, selected: true })),
    ],
    stored: {
      ...Object.fromEntries(Object.entries(stored).filter(([, { rowId }]) => rowIds.has(rowId))),
      ...Object.fromEntries([...newChairs, ...newCategories].map(({ id, ...entry }) => [id, { rowId: id, ...entry }])),
    },
  };
};

/** Adds a chair, named by the first free number. */
export const withNextChair = (chairs: readonly ChairEntry[], formatNumber: FormatNumber): ChairEntry[] => {
  let next = chairOf(chairs.length + 1, formatNumber);
  for (let number = chairs.length + 2; chairs.some(({ id, name }) => id === next.id || name === next.name); number++) {
    next = chairOf(number, formatNumber);
  }
  return [...chairs, next];
};

/** Adds a category, or selects the one that has this name already. */
export const withCategory = (
  categories: readonly CategoryEntry[],
  { name, hex_color }: { name: string; hex_color?: string | null },
): CategoryEntry[] =>
  categories.some((category) => category.name === name)
    ? categories.map((category) => (category.name === name ? { ...category, selected: true } : category))
    : [
        ...categories,
        {
          id: `cat-added-${categories.length}`,
          name,
          hex_color: hex_color || generateStableHexColor(name),
          selected: true,
        },
      ];

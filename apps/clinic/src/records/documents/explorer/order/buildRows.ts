/*
 * Turns sorted documents into one flat list of heading and item rows. `buildRows` gets a key and
 * label for each document from `groupOf`, gathers the documents by key, and then writes each group
 * as a heading followed by its items. The order of the input decides both the order of the groups
 * and the order within them, so documents must be sorted beforehand.
 */
import type { ExplorerDocument } from '#/records/documents/ExplorerDocument';
import type { ToothId } from '#/records/teeth/toothIds';
import { type DateBucket, dateBucket, type MimeCategory, mimeCategory } from './documentGroups';

/** In the order of their menu. */
export const GROUPINGS = ['none', 'type', 'date', 'treatment'] as const;
export type GroupBy = (typeof GROUPINGS)[number];
export const DEFAULT_GROUP_BY: GroupBy = 'none';

/**
 * Takes the place of a treatment id, so that these documents form a group that can be collapsed
 * like the others.
 */
export const NO_TREATMENT_GROUP_KEY = 'no-treatment';

export type ExplorerHeaderRow = {
  kind: 'header';
  groupKey: string;
  label: string;
  /** The number of the group's documents, also while it is collapsed. */
  count: number;
  collapsed: boolean;
  /** The teeth of the group's treatment. */
  toothIds?: ToothId[];
};
type ExplorerItemRow = { kind: 'item'; doc: ExplorerDocument };
export type ExplorerRow = ExplorerItemRow | ExplorerHeaderRow;

const TYPE_LABELS: Record<MimeCategory, string> = {
  image: 'صور',
  model: 'نماذج ثلاثيّة الأبعاد',
  pdf: 'ملفات PDF',
  video: 'مقاطع فيديو',
  audio: 'ملفات صوتية',
  document: 'مستندات',
  other: 'أنواع متفرّقة',
};

const DATE_LABELS: Record<DateBucket, string> = {
  today: 'اليوم',
  week: 'هذا الأسبوع',
  month: 'هذا الشهر',
  older: 'أقدم',
  unknown: 'غير معروف',
};

type Group = { key: string; label: string; toothIds?: ToothId[] };

const treatmentGroup = ({ treatment_id, treatment_name, treatment_tooth_ids }: ExplorerDocument): Group => {
  if (!treatment_id) return { key: NO_TREATMENT_GROUP_KEY, label: 'غير مرتبطة بمعالجة' };
  // `||` and not `??`, since an empty name needs the general label too.
  const group = { key: treatment_id, label: treatment_name || 'معالجة' };
  return treatment_tooth_ids?.length ? { ...group, toothIds: treatment_tooth_ids } : group;
};

/**
 * `none` has no entry here, so `buildRows` must return before it looks up a grouping.
 */
const groupOf: Record<Exclude<GroupBy, 'none'>, (document: ExplorerDocument, nowMs: number) => Group> = {
  type: ({ mime_type, name }) => {
    const key = mimeCategory(mime_type, name);
    return { key, label: TYPE_LABELS[key] };
  },
  date: ({ updated_at }, nowMs) => {
    const key = dateBucket(updated_at, nowMs);
    return { key, label: DATE_LABELS[key] };
  },
  treatment: treatmentGroup,
};

const toItem = (doc: ExplorerDocument): ExplorerItemRow => ({ kind: 'item', doc });

/** The explorer's headings and documents from top to bottom. A group stands where its first document would. */
export const buildRows = (
  sorted: readonly ExplorerDocument[],
  groupBy: GroupBy,
  collapsedKeys: ReadonlySet<string>,
  nowMs: number,
): ExplorerRow[] => {
  if (groupBy === 'none') return sorted.map(toItem);
  // A `Map` keeps the order in which its keys were first set, which is what puts a group where its
  // first document stood.
  const groups = new Map<string, Group & { items: ExplorerItemRow[] }>();
  for (const document of sorted) {
    const group = groupOf[groupBy](document, nowMs);
    const known = groups.get(group.key);
    // Label and teeth come from the group's first document; later ones only add their item.
    if (known) known.items.push(toItem(document));
    else groups.set(group.key, { ...group, items: [toItem(document)] });
  }
  return [...groups.values()].flatMap(({ key, items, ...group }): ExplorerRow[] => {
    const collapsed = collapsedKeys.has(key);
    const header = { kind: 'header' as const, groupKey: key, ...group, count: items.length, collapsed };
    // A collapsed group loses its items but keeps its heading, with the full count.
    return collapsed ? [header] : [header, ...items];
  });
};

/**
 * Positions in the flat list: heading, item, item, heading gives [0, 3].
 */
export const headerIndices = (rows: readonly ExplorerRow[]): number[] =>
  rows.flatMap(({ kind }, index) => (kind === 'header' ? index : []));

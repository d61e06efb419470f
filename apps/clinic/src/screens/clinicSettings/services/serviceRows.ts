import { foldText, foldWords, holdsWords } from '@quorvelane/domain/arabic';
import type { ServiceRow } from '#/records/services/list/createBuildServicesQuery';
import type { CategoryHeading } from '../CategoryHeader';

export type ServiceItemRow = ServiceRow & { type: 'item'; variant: 'odd' | 'even' };
export type ServiceListRow = CategoryHeading | ServiceItemRow;

const NO_CATEGORY = 'بدون فئة';
const UNNAMED_CATEGORY = 'فئة بدون اسم';

/** A service with its searchable text, normalized like the search text. Only a search needs it. */
type Listed = { service: ServiceRow; words?: string };

const wordsOf = (listed: Listed) => {
  const { display_name, description, category_name } = listed.service;
  listed.words ??= foldText([display_name, description, category_name].join(' '));
  return listed.words;
};

/**
 * Sorts by category, those without one last; in each, archived ones last; then by name. Never by the time of a change:
 * people who go down the list changing prices would lose their place.
 */
export const sortServices = (services: readonly ServiceRow[]): Listed[] => {
  const { compare } = new Intl.Collator('ar', { numeric: true });
  return [...services]
    .sort(
      (one, other) =>
        Number(!one.category_id) - Number(!other.category_id) ||
        compare(one.category_name ?? '', other.category_name ?? '') ||
        compare(one.category_id ?? '', other.category_id ?? '') ||
        Number(one.archived ?? 0) - Number(other.archived ?? 0) ||
        compare(one.display_name ?? '', other.display_name ?? ''),
    )
    .map((service) => ({ service }));
};

/** The services that contain all words of the search text, below the headers of their categories. */
export const toListRows = (services: readonly Listed[], searchText: string): ServiceListRow[] => {
  const typed = foldWords(searchText);
  const rows: ServiceListRow[] = [];
  let heading: CategoryHeading | undefined;
  let place = 0;
  for (const listed of services) {
    if (searchText.trim() && !holdsWords(wordsOf(listed), typed)) continue;
    const { service } = listed;
    const { category_id: categoryId, category_name: name } = service;
    if (!heading || heading.categoryId !== categoryId) {
      heading = { type: 'header', categoryId, categoryName: categoryId ? name || UNNAMED_CATEGORY : NO_CATEGORY };
      rows.push(heading);
      place = 0;
    }
    rows.push({ ...service, type: 'item', variant: place++ % 2 === 1 ? 'odd' : 'even' });
  }
  return rows;
};

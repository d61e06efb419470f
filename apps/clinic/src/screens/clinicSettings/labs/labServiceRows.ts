/*
 * Turns a flat list of lab services into the rows of a sectioned list, each category name followed
 * by its services. The order of services within a section is the order in which they are passed
 * in.
 */
import type { LabServiceRow } from '#/records/labs/services/createBuildLabServicesQuery';
import type { CategoryHeading } from '../CategoryHeader';

export type LabServiceItemRow = LabServiceRow & { type: 'item'; variant: 'odd' | 'even' };
export type LabServiceListRow = CategoryHeading | LabServiceItemRow;

const NO_CATEGORY = 'غير مصنفة';

/** A lab's services below headers of their categories, in order of first appearance; those without one come last. */
export const toLabServiceRows = (services: readonly LabServiceRow[]): LabServiceListRow[] => {
  const groups = new Map<string, { heading: CategoryHeading; items: LabServiceItemRow[] }>();
  for (const service of services) {
    // An empty name counts as none too, hence `||` instead of `??`.
    const categoryName = service.category_name || NO_CATEGORY;
    // Groups are keyed by name, so categories of the same name share one header, which keeps the
    // category ID of the first service met.
    const group = groups.get(categoryName) ?? {
      heading: { type: 'header', categoryName, categoryId: service.category_id },
      items: [],
    };
    groups.set(categoryName, group);
    // The length is read before the push, so stripes start with "even" again below each header.
    group.items.push({ ...service, type: 'item', variant: group.items.length % 2 === 1 ? 'odd' : 'even' });
  }
  // The key is 0 with a category and 1 without. As the sort is stable, the other groups keep their
  // order.
  return [...groups.values()]
    .sort((one, other) => Number(!one.heading.categoryId) - Number(!other.heading.categoryId))
    .flatMap(({ heading, items }) => [heading, ...items]);
};

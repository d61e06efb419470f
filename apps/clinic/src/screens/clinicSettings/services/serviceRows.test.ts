/*
 * Checks the order, the headings and the search of the service list as plain lists of text,
 * without rendering anything.
 */
import { expect, it } from 'vitest';
import type { ServiceRow } from '#/records/services/list/createBuildServicesQuery';
import { sortServices, toListRows } from './serviceRows';

/**
 * The name doubles as the id of the service and the category name as the id of the category, so
 * null means no category.
 */
const service = (display_name: string, category_name: string | null, more: Partial<ServiceRow> = {}) =>
  ({ treatment_type_id: display_name, display_name, category_name, category_id: category_name, ...more }) as ServiceRow;

/**
 * Given in another order than expected below, with an archived service before the others of its
 * category.
 */
const services = sortServices([
  service('تنظيف', null),
  service('جسر', 'تعويضات', { archived: 1 }),
  service('زرعة', 'تعويضات', { description: 'ثلاث مراحل' }),
  service('تبييض الأسنان', 'تجميل'),
  service('إعادة', 'تعويضات'),
]);
const found = (searchText: string) =>
  toListRows(services, searchText).map((row) => (row.type === 'header' ? `# ${row.categoryName}` : row.display_name));

it('lists services by category and name, archived ones last', () => {
  expect(found('')).toEqual([
    ...['# تجميل', 'تبييض الأسنان'],
    ...['# تعويضات', 'إعادة', 'زرعة', 'جسر'],
    ...['# بدون فئة', 'تنظيف'],
  ]);
});

it.each([
  ['اسنان', ['# تجميل', 'تبييض الأسنان']],
  ['مراحل زرعه', ['# تعويضات', 'زرعة']],
  ['تقويم', []],
])('finds "%s"', (searchText, expected) => {
  // The searches show that a hamza may be left out, that a final ه finds ة, and that the words may
  // come from name and description in any order. Without a match, no heading remains either.
  expect(found(searchText)).toEqual(expected);
});

import { isBlank } from './validators';

const storedValue = (value: unknown) => (isBlank(value) ? null : value);

/**
 * What differs from what a form was opened with: colleagues keep what they changed meanwhile. What makes sense only
 * together stands in one group, and is written together; what was emptied is null.
 *
 *     changesSince([['notes'], ['amount', 'currency']], opened, values)
 */
export const changesSince = <Values extends object>(
  groups: readonly (readonly (keyof Values)[])[],
  opened: Partial<Values>,
  values: Partial<Values>,
): Partial<Values> =>
  Object.fromEntries(
    groups
      .filter((names) => names.some((name) => storedValue(values[name]) !== storedValue(opened[name])))
      .flat()
      .map((name) => [name, storedValue(values[name])]),
  ) as Partial<Values>;

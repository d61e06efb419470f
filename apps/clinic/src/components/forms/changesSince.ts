/**
 * What differs between two states of a record's columns, as they were when a form was opened and as they are to be
 * stored: colleagues keep what they changed meanwhile. A column stands alone, but for those that make sense only
 * together: they are written together. What is missing is null.
 *
 *     changesSince(opened, values, [['amount', 'currency']])
 */
export const changesSince = <Columns extends object>(
  opened: Partial<Columns>,
  values: Partial<Columns>,
  together: readonly (readonly (keyof Columns)[])[] = [],
): Partial<Columns> => {
  const isChanged = (name: keyof Columns) => (values[name] ?? null) !== (opened[name] ?? null);
  const names = new Set([...Object.keys({ ...opened, ...values }), ...together.flat()] as (keyof Columns)[]);
  return Object.fromEntries(
    [...names]
      .filter((name) => (together.find((group) => group.includes(name)) ?? [name]).some(isChanged))
      .map((name) => [name, values[name] ?? null]),
  ) as Partial<Columns>;
};

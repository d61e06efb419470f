/**
 * The columns of a record that a form has changed since it was opened. Only these are stored, so that colleagues'
 * changes to others are kept. Columns in one group of `together` make sense only together: if one has changed, all are
 * returned. A missing value is null.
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

type Service = { key: string; archived: unknown };

/** What is chosen stays listed, whatever became of it: else nobody could take it away. */
export const offeredServices = <Item extends Service>(
  services: readonly Item[],
  selectedIds: readonly (string | null)[],
  allowedIds?: ReadonlySet<string>,
) => services.filter(({ key, archived }) => selectedIds.includes(key) || (!archived && (allowedIds?.has(key) ?? true)));

type Service = { key: string; archived: unknown };

/**
 * Leaves out archived services and those that aren't allowed. Selected ones always stay, so that they can be
 * deselected.
 */
export const offeredServices = <Item extends Service>(
  services: readonly Item[],
  selectedIds: readonly (string | null)[],
  allowedIds?: ReadonlySet<string>,
) => services.filter(({ key, archived }) => selectedIds.includes(key) || (!archived && (allowedIds?.has(key) ?? true)));

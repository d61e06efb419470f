type Service = { key: string; archived: unknown; is_hidden: unknown };

/**
 * Leaves out archived and hidden services, and those that aren't allowed. Selected ones always stay, so that they can
 * be deselected.
 */
export const offeredServices = <Item extends Service>(
  services: readonly Item[],
  selectedIds: readonly (string | null)[],
  allowedIds?: ReadonlySet<string>,
) =>
  services.filter(
    ({ key, archived, is_hidden }) =>
      selectedIds.includes(key) || (!archived && !is_hidden && (allowedIds?.has(key) ?? true)),
  );

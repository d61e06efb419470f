import type { QuickActionPillGroup } from './QuickActionPills.types';

/** A pill with a menu of values, and an entry that clears them. */
export const filterGroup = (label: string, items: QuickActionPillGroup['items']): QuickActionPillGroup => ({
  kind: 'group',
  label,
  hasClearItem: true,
  items,
});

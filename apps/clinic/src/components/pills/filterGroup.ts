import type { QuickActionPillGroup } from './QuickActionPills.types';

/** A pill whose menu can be emptied again. */
export const filterGroup = (label: string, items: QuickActionPillGroup['items']): QuickActionPillGroup => ({
  kind: 'group',
  label,
  hasClearItem: true,
  items,
});

import type { QuickActions } from './QuickActions';

export type { ChosenQuickAction, QuickAction, QuickActions } from './QuickActions';

/** A page can't change the shortcuts of its icon. */
export const quickActions: QuickActions = { subscribe: () => {}, declare: () => {} };

/*
 * Passes shortcuts between the application and expo-quick-actions. The declared list is readonly,
 * so a copy of it is handed on.
 */
import { addListener, initial, setItems } from 'expo-quick-actions';
import type { QuickActions } from './QuickActions';

export type { ChosenQuickAction, QuickAction, QuickActions } from './QuickActions';

export const quickActions: QuickActions = {
  initial,
  subscribe: (listener) => void addListener(listener),
  declare: (actions) => void setItems([...actions]),
};

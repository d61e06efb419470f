import { observable } from '@legendapp/state';
import { type ChosenQuickAction, type QuickAction, quickActions } from '#/device/quickActions';
import { createLogger } from '../logging/createLogger';
import { authenticatedAppReady$ } from './authenticatedAppReady';

const logger = createLogger('QuickActions');

/** The address of a chosen shortcut that waits until the clinic is open. */
export const pendingQuickAction$ = observable<string | null>(null);

export const setPendingQuickAction = (href: string, message = 'pending quick action queued') => {
  pendingQuickAction$.set(href);
  logger.log(message, href);
};

const capture = (action: ChosenQuickAction | undefined, message: string) => {
  const href = action?.params?.href;
  if (typeof href === 'string') setPendingQuickAction(href, message);
};

/** Listens for the shortcuts of the application's icon, and offers them once somebody has signed in. */
export const initQuickActionCapture = (shortcuts: readonly QuickAction[]) => {
  capture(quickActions.initial, 'cold-launch quick action captured');
  quickActions.subscribe((action) => capture(action, 'warm quick action received'));
  authenticatedAppReady$.onChange(({ value }) => value && quickActions.declare(shortcuts));
};

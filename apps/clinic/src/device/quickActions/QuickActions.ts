/** A shortcut on the application's icon; `icon` names a picture of the native application. */
export type QuickAction = { id: string; title: string; icon: string; params: { href: string; replace: boolean } };

/** What the system hands back of a chosen shortcut, also of one that an older version declared. */
export type ChosenQuickAction = { params?: Record<string, unknown> | null };

export type QuickActions = {
  /** The shortcut that launched the application, if one did. */
  initial?: ChosenQuickAction;
  subscribe(listener: (action: ChosenQuickAction) => void): void;
  declare(actions: readonly QuickAction[]): void;
};

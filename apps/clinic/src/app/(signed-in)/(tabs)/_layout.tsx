/*
 * Renders the tabs' layout and names `patients` as the router's anchor.
 */
import { anchoredAt } from '#/screens/shell/anchoredAt';

export { TabsLayout as default } from '#/screens/shell/TabsLayout';

export const unstable_settings = anchoredAt('patients');

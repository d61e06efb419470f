/*
 * Asks `ConsoleScreen` for the layout by its name and anchors it at `index`.
 */
import { anchoredAt } from '#/screens/shell/anchoredAt';
import { ConsoleScreen } from '#/screens/superadmin/ConsoleScreen';

export const unstable_settings = anchoredAt('index');

export default () => <ConsoleScreen name="SuperadminLayout" />;

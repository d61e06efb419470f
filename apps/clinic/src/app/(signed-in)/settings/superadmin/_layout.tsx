import { ConsoleScreen } from '#/screens/superadmin/ConsoleScreen';

export const unstable_settings = { anchor: 'index' };

export default () => <ConsoleScreen name="SuperadminLayout" />;

import { consoleScreen } from '../../../../screens/superadmin/consoleScreen';

export const unstable_settings = { anchor: 'index' };

export default consoleScreen('SuperadminLayout');
